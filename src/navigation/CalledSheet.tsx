/*
 * Shows content in a bottom sheet that is opened by a call instead of by a page's own tree. The
 * kit steers the element through `visible` and `afterClose`; the content ends it through `close`,
 * a tap on the mask through `onClose`.
 */
import { Popup } from 'antd-mobile'
import { renderImperatively } from 'antd-mobile/es/utils/render-imperatively'
import type { ComponentType, ReactNode } from 'react'
import { SheetFrame } from '../common/popups/BottomSheet'
import '../common/popups/kitRender'
import type { SheetProps } from './showSheet'

interface CalledSheetProps<Result> extends SheetProps<Result> {
  Content: ComponentType<SheetProps<Result>>
  onClose: () => void
  /** Set by the kit. */
  visible?: boolean
  /**
   * Must reach the popup, or the kit could not remove the sheet once it has slid out.
   */
  afterClose?: () => void
}

/** Gives the way to close it. */
export const openCalledSheet = <Result,>(props: CalledSheetProps<Result>): (() => void) =>
  renderImperatively(<CalledSheet {...props} />).close

function CalledSheet<Result>({
  Content,
  close,
  visible,
  onClose,
  afterClose,
}: CalledSheetProps<Result>): ReactNode {
  return (
    <Popup visible={visible} onMaskClick={onClose} afterClose={afterClose}>
      <SheetFrame onClose={onClose}>
        <Content close={close} />
      </SheetFrame>
    </Popup>
  )
}

import { renderImperatively } from 'antd-mobile/es/utils/render-imperatively'
import type { ComponentType, ReactNode } from 'react'
import { SheetFrame } from './BottomSheet'
import './kitRender'
import { useBackKey } from './useBackKey'

export interface SheetProps<Result> {
  close: (result?: Result) => void
}

interface CalledSheetProps<Result> extends SheetProps<Result> {
  title?: string
  Content: ComponentType<SheetProps<Result>>
  onClose?: () => void
  /** Set by the kit. */
  visible?: boolean
  /** Called when the sheet has slid out of the screen. */
  afterClose?: () => void
}

/** The back key closes it, too. Gives the way to close it. */
export const openCalledSheet = <Result,>(props: CalledSheetProps<Result>): (() => void) =>
  renderImperatively(<CalledSheet {...props} />).close

function CalledSheet<Result>({
  title,
  Content,
  close,
  visible = false,
  onClose = () => {},
  afterClose,
}: CalledSheetProps<Result>): ReactNode {
  useBackKey(visible, onClose)
  return (
    <SheetFrame visible={visible} title={title} onClose={onClose} afterClose={afterClose}>
      <Content close={close} />
    </SheetFrame>
  )
}

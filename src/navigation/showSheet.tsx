import { Popup } from 'antd-mobile'
import { renderImperatively } from 'antd-mobile/es/utils/render-imperatively'
import type { ComponentType, ReactNode } from 'react'
import { SheetFrame } from '../common/popups/BottomSheet'
import { holdBackKey } from '../platform/backKey'
import type { PageHandle } from './page'
import { pageStack } from './stack'
import '../common/popups/kitRender'
import { showToast } from '../common/popups/toast'

export interface SheetProps<Result> {
  close: (result?: Result) => void
}

/**
 * Opens a sheet over whatever is shown, for what may begin on any page. Gives what it closes with, or nothing when
 * it is dismissed.
 */
export async function showSheet<Result>(
  handle: PageHandle<SheetProps<Result>, unknown>,
): Promise<Result | undefined> {
  const { top } = pageStack
  const Content = await handle.load().catch(() => undefined)
  // Whoever has gone back, or on, while it loaded no longer wants it.
  if (pageStack.top !== top) return undefined
  if (!Content) {
    showToast('网络异常，请稍后重试')
    return undefined
  }
  return new Promise(resolve => {
    let chosen: Result | undefined
    const close = (result?: Result) => {
      chosen = result
      sheet.close()
    }
    const sheet = renderImperatively(
      <CalledSheet
        Content={Content}
        close={close}
        onClose={() => {
          releaseBack()
          resolve(chosen)
        }}
      />,
    )
    const releaseBack = holdBackKey(() => close())
  })
}

interface CalledSheetProps<Result> extends SheetProps<Result> {
  Content: ComponentType<SheetProps<Result>>
  onClose: () => void
  /** Set by the kit. */
  visible?: boolean
  afterClose?: () => void
}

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

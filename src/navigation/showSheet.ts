import type { SheetProps } from '../common/popups/CalledSheet'
import { showToast } from '../common/popups/toast'
import type { PageHandle } from './page'
import { pageStack } from './stack'

/**
 * Opens a sheet over whatever is shown, for what may begin on any page. Gives what it closes with, or nothing when
 * it is dismissed.
 */
export async function showSheet<Result>(
  handle: PageHandle<SheetProps<Result>, unknown>,
): Promise<Result | undefined> {
  const { top } = pageStack
  const loaded = await Promise.all([handle.load(), import('../common/popups/CalledSheet')]).catch(
    () => undefined,
  )
  // The user has left the page while it loaded, and no longer wants it.
  if (pageStack.top !== top) return undefined
  if (!loaded) {
    showToast('网络异常，请稍后重试')
    return undefined
  }
  const [Content, { openCalledSheet }] = loaded
  return new Promise(resolve => {
    let chosen: Result | undefined
    const close = (result?: Result) => {
      chosen = result
      closeSheet()
    }
    const closeSheet = openCalledSheet({ Content, close, onClose: () => resolve(chosen) })
  })
}

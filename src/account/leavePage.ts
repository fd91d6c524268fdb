import type { PageLife } from '../common/PageLife'
import { goTo, pageStack } from '../navigation/stack'

/** Back to the page below; where none is left, as after a logout, to the main screen. */
export function leavePage(life: PageLife, result?: unknown) {
  if (pageStack.canGoBack) life.close(result)
  else goTo('/main')
}

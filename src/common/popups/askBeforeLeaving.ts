import type { PageLife } from '../PageLife'
import { askToDiscard } from './dialogs'

/**
 * For a form whose input is lost unless it is saved. Gives the way out for the page's own back button.
 * @param discard forgets what the phone has kept of it
 */
export function askBeforeLeaving(life: PageLife, isChanged: () => boolean, discard = () => {}) {
  const leave = async () => {
    if (isChanged() && !(await askToDiscard('保存'))) return
    discard()
    life.close()
  }
  life.leaveBy(leave)
  return leave
}

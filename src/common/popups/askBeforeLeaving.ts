import type { PageLife } from '../PageLife'
import { askToDiscard } from './dialogs'

/** For a form whose input is lost unless it is saved. Gives the way out for the page's own back button. */
export function askBeforeLeaving(life: PageLife, isChanged: () => boolean) {
  const leave = async () => {
    if (!isChanged() || (await askToDiscard('保存'))) life.close()
  }
  life.onBack(() => {
    void leave()
    return true
  })
  return leave
}

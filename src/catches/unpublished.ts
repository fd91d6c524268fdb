import { showInfo } from '../common/popups/dialogs'
import { recordOwner } from '../store/recordOwner'
import { catchDrafts, isFinished } from './drafts/catchDrafts'

/** How many catches of an account are on this phone only. */
export async function countUnpublished(owner = recordOwner()): Promise<number> {
  const drafts = catchDrafts.of(owner)
  await drafts.load()
  return drafts.known.items.filter(draft => !isFinished(draft)).length
}

/** After another account has signed in, which doesn't see them. */
export async function tellUnpublished(owner: string) {
  const count = await countUnpublished(owner)
  const content = `之前登录的账号还有${count}条渔获没有发布。它们保留在这部手机上，那个账号再次登录后就能继续发布。`
  if (count > 0) await showInfo('已切换账号', content)
}

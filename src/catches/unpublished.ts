import { recordOwner } from '../store/recordOwner'
import { catchDrafts, isFinished, isToldOf } from './drafts/catchDrafts'
import { isHiding } from './drafts/hiddenLately'

/**
 * How many catches of an account are on this phone only, and how many it has hidden or taken back without the server's
 * hearing it.
 */
export async function countUnsentCatches(owner = recordOwner()) {
  const drafts = catchDrafts.of(owner)
  await drafts.load()
  const { items } = drafts.known
  return {
    unpublished: items.filter(draft => !isFinished(draft)).length,
    stillSeen: items.filter(draft => isHiding(draft) || (draft.end === 'withdrawn' && isToldOf(draft)))
      .length,
  }
}

/** What others may still see although its angler has hidden, deleted or changed it back. */
export const stillSeenText = (count: number) =>
  count > 0 ? `有${count}条渔获的隐藏、删除或撤回还没有送达，在此之前别人可能仍看得到。` : ''

/** For another account that has signed in, and doesn't see them; empty where there are none. */
export async function unpublishedText(owner: string): Promise<string> {
  const { unpublished, stillSeen } = await countUnsentCatches(owner)
  const waiting =
    unpublished > 0
      ? `之前登录的账号还有${unpublished}条渔获没有发布。它们保留在这部手机上，那个账号再次登录后就能继续发布。`
      : ''
  return waiting + stillSeenText(stillSeen)
}

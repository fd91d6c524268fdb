import { webAddressOf } from '../../media/picture'
import { mayPass } from '../../net/errors'
import { inTime } from '../../platform/inTime'
import { fetchPublishedCatch, findPublishedCatch } from '../api'
import { type CatchDraft, newDraft, wordsOf } from '../drafts/catchDraft'
import { catchDrafts, formDrafts, loadDrafts, rewriteDraft } from '../drafts/catchDrafts'
import { withOwnChanges } from '../drafts/makerCatches'

/** A catch that is published already, a draft, or neither for an empty form. */
export interface OpenedCatch {
  catchId?: string
  draftId?: string
}

/** Milliseconds for which the form waits for what another phone may have changed. */
const patience = 3000

/** As the user left it, else as the server knows it. */
export async function findDraft({ catchId, draftId }: OpenedCatch, signal: AbortSignal): Promise<CatchDraft> {
  await loadDrafts()
  const kept = formDrafts().find(draft => (catchId ? draft.catchId === catchId : draft.id === draftId))
  if (kept) return kept.catchId ? goOnWithEdit(kept, kept.catchId, signal) : kept
  if (catchId) return fetchPublishedCatch(catchId, signal).catch(error => withoutNetwork(catchId, error))
  // It may have gone out while the user was tapping it.
  if (draftId) throw new Error('这条渔获已经发布')
  return newDraft()
}

/** Whoever regrets at the quay that he has shown his place can hide it there. */
async function withoutNetwork(catchId: string, error: unknown): Promise<CatchDraft> {
  const last = mayPass(error) ? await findPublishedCatch(catchId) : undefined
  if (!last) throw error
  return last.value
}

/** Whoever has hidden the place on his other phone since must not read here that it is shown, nor the other way round. */
async function goOnWithEdit(kept: CatchDraft, catchId: string, signal: AbortSignal): Promise<CatchDraft> {
  const asked = inTime(fetchPublishedCatch(catchId, signal), patience, '渔获未能及时刷新')
  const published = await asked.catch(() => undefined)
  const { id } = kept
  const left = catchDrafts.get(id)
  if (!published || !left) return left ?? published ?? kept
  // A photo may be up although no answer has said so.
  const own = new Map(left.photos.map(photo => [webAddressOf(photo), photo]))
  const photos = published.photos.map(photo => own.get(photo) ?? photo)
  await rewriteDraft(id, present => ({
    ...present,
    ...wordsOf(withOwnChanges({ ...published, photos }, present)),
    // Once an edit may have arrived, the server no longer knows what was before it.
    before: present.tried ? present.before : published.before,
    known: published.known,
    stamped: published.stamped,
    withheldFor: published.withheldFor,
  }))
  return catchDrafts.get(id) ?? published
}

import { absoluteImageUrl } from '../../common/imageUrl'
import { withDecisions } from '../../shared/catchFields'
import { fetchPublishedCatch } from '../api'
import { fetchCatchRecords } from '../records/api'
import { fetchCards } from './cardApi'
import type { CatchDraft } from './catchDraft'
import { ownFields } from './changedDraft'

/**
 * The maker's server takes a catch as a whole, and doesn't know drafts. So what it has is read again just before, and
 * the user's changes are put on top.
 */
export async function onTopOfPublished(draft: CatchDraft, signal: AbortSignal): Promise<CatchDraft> {
  const id = draft.catchId ?? (await findPublished(draft, signal))
  if (id === undefined) return draft
  return withOwnChanges(await fetchPublishedCatch(id, signal, draft.before ?? draft), draft)
}

/** A catch as the server has it, with what the user has changed in this draft. */
export function withOwnChanges(published: CatchDraft, draft: CatchDraft): CatchDraft {
  const merged = withDecisions(published, draft, draft.edits, ownFields)
  return { ...merged, place: merged.place ?? draft.place }
}

/** Gives the id of the catch that has come of a draft or card, which may have been changed since. */
export async function findPublished({ card, tried }: CatchDraft, signal: AbortSignal) {
  if (!tried || tried.catchId) return tried?.catchId
  if (card?.id) return (await fetchCards([card.id], signal))[0]?.catchId
  const { fishTime = Infinity } = tried
  const address = absoluteImageUrl(tried.photo)
  for (let page = 1; ; page++) {
    const { items, pages } = await fetchCatchRecords({}, 'time', page, signal)
    const same = items.find(({ photo }) => photo === address)
    // Lists tell times by the second.
    const isPassed = items.some(({ fishTime: time }) => time && time.getTime() < fishTime - 1000)
    if (same || isPassed || page >= pages) return same?.id
  }
}

import { absoluteImageUrl } from '../../common/imageUrl'
import { photosWithEdits, withEdits } from '../../shared/catchEdits'
import { fetchPublishedCatch } from '../api'
import { fetchCatchRecords } from '../records/api'
import { fetchCards } from './cardApi'
import type { CatchDraft } from './catchDraft'
import { partFields } from './changedDraft'

/**
 * The maker's server takes a catch as a whole, and doesn't know drafts. So what it has is read again just before, and
 * the user's changes are put on top.
 */
export async function onTopOfPublished(draft: CatchDraft, signal: AbortSignal): Promise<CatchDraft> {
  const id = draft.catchId ?? (draft.isTried ? await findPublished(draft, signal) : undefined)
  return id === undefined ? draft : withOwnChanges(await fetchPublishedCatch(id, signal), draft)
}

/** A catch as the server has it, with what the user has changed in this draft. */
export function withOwnChanges(published: CatchDraft, draft: CatchDraft): CatchDraft {
  const photos = photosWithEdits(published.photos, draft.photos, draft.edits)
  const merged = withEdits(published, draft, draft.edits, partFields)
  return { ...merged, photos, place: merged.place ?? draft.place }
}

/** Gives the id of the catch that has come of a draft or card. */
export async function findPublished({ card, ...draft }: CatchDraft, signal: AbortSignal) {
  if (card?.id) return (await fetchCards([card.id], signal))[0]?.catchId
  const { fishTime = Infinity, photos } = draft
  const address = absoluteImageUrl(photos[0])
  for (let page = 1; ; page++) {
    const { items, pages } = await fetchCatchRecords({}, 'time', page, signal)
    const same = items.find(({ photo }) => photo === address)
    // Lists tell times by the second.
    const isPassed = items.some(({ fishTime: time }) => time && time.getTime() < fishTime - 1000)
    if (same || isPassed || page >= pages) return same?.id
  }
}

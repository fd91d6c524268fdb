import { randomId } from '../../base/randomId'
import { waitingPhotos } from '../../media/uploads/waitingPhotos'
import { fetchPublishedCatch } from '../api'
import { type CatchDraft, catchDrafts } from './catchDrafts'

/** A catch that is published already, a draft, or neither for an empty form. */
export interface OpenedCatch {
  catchId?: string
  draftId?: string
}

export const newDraft = (changes: Partial<CatchDraft> = {}): CatchDraft => ({
  id: randomId(),
  photos: [],
  content: '',
  fishLengthEs: true,
  fishWeightEs: true,
  isFishGuessed: false,
  isReleased: false,
  isShared: true,
  isQueued: false,
  isTried: false,
  ...changes,
})

/** As the user left it, else as the server knows it. */
export async function findDraft({ catchId, draftId }: OpenedCatch, signal: AbortSignal): Promise<CatchDraft> {
  await Promise.all([catchDrafts.load(), waitingPhotos.load()])
  const kept = catchDrafts.items.find(draft => (catchId ? draft.catchId === catchId : draft.id === draftId))
  return kept ?? (catchId ? fetchPublishedCatch(catchId, signal) : newDraft())
}

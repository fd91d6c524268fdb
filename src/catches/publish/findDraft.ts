import { fetchPublishedCatch } from '../api'
import { type CatchDraft, newDraft } from '../drafts/catchDraft'
import { formDrafts, loadDrafts } from '../drafts/catchDrafts'

/** A catch that is published already, a draft, or neither for an empty form. */
export interface OpenedCatch {
  catchId?: string
  draftId?: string
}

/** As the user left it, else as the server knows it. */
export async function findDraft({ catchId, draftId }: OpenedCatch, signal: AbortSignal): Promise<CatchDraft> {
  await loadDrafts()
  const kept = formDrafts().find(draft => (catchId ? draft.catchId === catchId : draft.id === draftId))
  if (kept) return kept
  if (catchId) return fetchPublishedCatch(catchId, signal)
  // It may have gone out while the user was tapping it.
  if (draftId) throw new Error('这条渔获已经发布')
  return newDraft()
}

/*
 * Asks the server for changes one page at a time and gives each record to the taker for its entity
 * type. The records of a page and the cursor after it are put into the same `run.write`, and the
 * next request starts from that cursor. The count of taken records, the conflicts and the failures
 * gather in the shared `run`.
 */
import { type LooseRecord, text } from '../../base/values'
import type { RecordWrite } from '../../store/writeRecords'
import type { SyncRun } from '../../sync/SyncRun'
import { requestPullPage } from '../../sync/syncApi'
import { noteOf, putNote } from '../../sync/syncNotes'
import { takeTrack } from '../../tracks/sync/pullTracks'
import { cloudFolders, cloudTags } from './CloudCatalogue'
import { takeObject } from './pullObjects'

const cursorName = 'mapSyncCursorV1'

const takers: Record<string, (write: RecordWrite, change: LooseRecord, run: SyncRun) => void> = {
  map_object: takeObject,
  map_folder: (write, change) => cloudFolders.take(write, change),
  map_tag: (write, change) => cloudTags.take(write, change),
  track_session: takeTrack,
}

/** Takes over what has changed on the server, page after page, and remembers with each page how far it has come. */
export async function pullChanges(run: SyncRun): Promise<void> {
  let cursor = noteOf(cursorName)
  for (let round = 1; ; round++) {
    const page = await requestPullPage(cursor, run.signal, round)
    run.conflicts += page.conflicts.length
    const { nextCursor = cursor } = page
    await run.write(write => {
      for (const change of page.changes) take(write, change, run)
      if (nextCursor !== undefined) putNote(write, cursorName, nextCursor)
    })
    if (run.downloaded > 0) run.say(`已接收 ${run.downloaded} 条`)
    // A page without changes, or a cursor that stays put, ends the loop even if `hasMore` is set:
    // the next request would otherwise be the same one again, without end.
    if (!page.hasMore || page.changes.length === 0 || nextCursor === cursor) return
    cursor = nextCursor
  }
}

/** One that can't be read keeps no other back. */
function take(write: RecordWrite, change: LooseRecord, run: SyncRun) {
  const taker = takers[text(change.entityType) ?? '']
  // A type without a taker is passed over: it is neither counted nor noted as a failure, and the
  // cursor still moves past it.
  if (!taker) return
  try {
    taker(write, change, run)
    run.downloaded++
  } catch (error) {
    const subject = `pulled ${change.entityType} ${change.localId}`
    run.failures.set(subject, error instanceof Error ? error.message : 'unknown_error')
  }
}

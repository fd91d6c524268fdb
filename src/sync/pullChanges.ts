import { type LooseRecord, text } from '../base/readers'
import { forOwnServer } from '../platform/deployment'
import { deviceId } from '../store/deviceId'
import { type RecordWrite, writeRecords } from '../store/writeRecords'
import type { SyncedKind } from './SyncedKind'
import type { SyncRun } from './SyncRun'
import { requestPullPage } from './syncApi'
import { noteOf, putNote } from './syncNotes'

const cursorName = 'mapSyncCursorV1'
const serverName = 'mapSyncServer'
/** Noted while the server still has changes that this phone hasn't got: "yes" once some of them have come. */
export const moreThere = 'mapSyncMoreThere'

/** How far this phone has come, for our own server, which says whether another phone has told anything since. */
export const stateOfPull = () => forOwnServer({ cursor: noteOf(cursorName), deviceId: deviceId() })

export const noteNews = () =>
  writeRecords(write => {
    if (noteOf(moreThere) === undefined) putNote(write, moreThere, 'news')
  })
const kindsName = 'mapSyncKinds'

/** Takes over what has changed on the server, page after page, and remembers with each page how far it has come. */
export async function pullChanges(run: SyncRun, kinds: readonly SyncedKind[]): Promise<void> {
  const passed = noteOf(kindsName)?.split(' ') ?? []
  // When this version knows a further kind, all changes are asked for again from the first.
  let cursor = kinds.every(({ kind }) => passed.includes(kind)) ? noteOf(cursorName) : undefined
  for (let round = 1; ; round++) {
    const page = await requestPullPage(cursor, run.signal, round)
    run.conflicts += page.conflicts.length
    const { nextCursor = cursor } = page
    const isLast = !page.hasMore || page.changes.length === 0 || nextCursor === cursor
    if (page.server !== noteOf(serverName)) await beginAnew(run, kinds, page.server)
    await run.write(write => {
      for (const change of page.changes) {
        const kind = kinds.find(({ kind }) => kind === text(change.entityType))
        if (kind) mergeChange(write, change, run, kind)
      }
      if (nextCursor !== undefined) putNote(write, cursorName, nextCursor)
      putNote(write, kindsName, kinds.map(({ kind }) => kind).join(' '))
      putNote(write, moreThere, isLast ? undefined : 'yes')
    })
    if (run.downloaded > 0) run.say(`已接收 ${run.downloaded} 条`)
    if (isLast) return
    cursor = nextCursor
  }
}

/** The server was put back to an earlier state: it has a new name, tells all from the first, and may lack anything. */
const beginAnew = (run: SyncRun, kinds: readonly SyncedKind[], server?: string) =>
  run.write(write => {
    for (const kind of kinds) kind.countAsUnsent(write)
    putNote(write, serverName, server)
  })

/** A change that can't be read is noted, and the others go on. */
function mergeChange(write: RecordWrite, change: LooseRecord, run: SyncRun, kind: SyncedKind) {
  try {
    kind.merge(write, change, run)
    run.downloaded++
  } catch (error) {
    const subject = `pulled ${change.entityType} ${change.localId}`
    run.failures.set(subject, error instanceof Error ? error.message : 'unknown_error')
  }
}

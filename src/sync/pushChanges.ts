import type { RecordWrite } from '../store/writeRecords'
import type { SyncRun } from './SyncRun'
import { type Applied, type PushOperation, requestPush, SyncRefusal } from './syncApi'

/** A change on its way: what travels, and what this phone notes when the server has answered. */
export interface PushEntry {
  operation: PushOperation
  /** The record that has not arrived if this is refused. */
  subject: string
  sending?(write: RecordWrite): void
  /** Without an answer of its own when the server only doesn't complain. */
  taken(write: RecordWrite, answer?: Applied): void
  refused(write: RecordWrite, reason: string): void
}

/** Gives the next changes of one kind, at most so many; none when all have been sent. */
export type PushSource = (most: number) => PushEntry[] | Promise<PushEntry[]>

const mostInRequest = 200
/** Characters; long lines weigh more than a server takes at once. */
const largestRequest = 2_000_000

/** Sends all that waits, request after request. A failed request ends it; what was not sent waits for the next run. */
export async function pushChanges(run: SyncRun, sources: PushSource[]): Promise<void> {
  for (let round = 1; ; round++) {
    const entries: PushEntry[] = []
    for (const next of sources) entries.push(...(await next(mostInRequest - entries.length)))
    if (entries.length === 0) return
    for (const portion of portionsOf(entries)) {
      if (!(await send(run, portion, round))) return
      run.say(`已备份 ${run.uploaded} 条`)
    }
  }
}

function portionsOf(entries: PushEntry[]): PushEntry[][] {
  const portions: PushEntry[][] = []
  let room = 0
  for (const entry of entries) {
    const { length } = JSON.stringify(entry.operation)
    if (length > room) {
      portions.push([])
      room = largestRequest
    }
    portions.at(-1)!.push(entry)
    room -= length
  }
  return portions
}

/** Gives whether the server has answered as it should. */
async function send(run: SyncRun, entries: PushEntry[], round: number): Promise<boolean> {
  await run.write(write => {
    for (const entry of entries) entry.sending?.(write)
  })
  const operations = entries.map(({ operation }) => operation)
  const verdict = await requestPush(operations, run.signal, round).catch(error => {
    if (error instanceof SyncRefusal) return error
    throw error
  })
  if (verdict instanceof SyncRefusal) {
    await run.write(write => {
      for (const entry of entries) refuse(entry, verdict.message, run, write)
    })
    return false
  }
  const { applied, conflicts, invalid } = verdict
  const answers = new Map(applied.map(each => [each.opId, each]))
  const reasons = new Map([...conflicts, ...invalid].map(({ opId, reason }) => [opId, reason]))
  run.conflicts += conflicts.length
  await run.write(write => {
    for (const entry of entries) {
      const { opId } = entry.operation
      // A track has not arrived when some of its points were refused before it.
      const reason = reasons.get(opId) ?? run.failures.get(entry.subject)
      if (reason !== undefined) refuse(entry, reason, run, write)
      else {
        entry.taken(write, answers.get(opId))
        run.uploaded++
      }
    }
  })
  return true
}

function refuse(entry: PushEntry, reason: string, run: SyncRun, write: RecordWrite) {
  run.failures.set(entry.subject, reason)
  entry.refused(write, reason)
}

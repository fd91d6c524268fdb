import type { RecordWrite } from '../store/writeRecords'
import type { SyncRun } from './SyncRun'
import { type Applied, type PushOperation, requestPush, SyncRefusal } from './syncApi'

/** A change to be sent, and what this phone stores after the server's answer. */
export interface PushEntry {
  operation: PushOperation
  /** The key of the record in `SyncRun.failures` if this is refused. */
  subject: string
  /** `answer` is missing when the server neither confirms nor refuses this change; it then counts as taken. */
  accepted(write: RecordWrite, answer?: Applied): void
  refused?(write: RecordWrite, reason: string): void
}

const mostInRequest = 200
/** Characters of one request, unless a single change is larger: a weak line takes them within a minute. */
const largestRequest = 250_000

/** Sends all that waits, request after request. A failed request ends it; what was not sent waits for the next run. */
export async function pushChanges(run: SyncRun, waiting: AsyncIterable<PushEntry>): Promise<void> {
  let round = 1
  for await (const entries of requestsOf(waiting)) {
    if (!(await send(run, entries, round++))) return
    run.say(`已备份 ${run.uploaded} 条`)
  }
}

async function* requestsOf(waiting: AsyncIterable<PushEntry>) {
  let entries: PushEntry[] = []
  let room = largestRequest
  for await (const entry of waiting) {
    const { length } = JSON.stringify(entry.operation)
    if (entries.length === mostInRequest || (entries.length > 0 && length > room)) {
      yield entries
      entries = []
      room = largestRequest
    }
    entries.push(entry)
    room -= length
  }
  if (entries.length > 0) yield entries
}

/** Gives whether the server has answered as it should. */
async function send(run: SyncRun, entries: PushEntry[], round: number): Promise<boolean> {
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
      // When some of a track's points are refused, those after them count as refused, too.
      const reason = reasons.get(opId) ?? run.failures.get(entry.subject)
      if (reason !== undefined) refuse(entry, reason, run, write)
      else {
        entry.accepted(write, answers.get(opId))
        run.uploaded++
      }
    }
  })
  return true
}

function refuse(entry: PushEntry, reason: string, run: SyncRun, write: RecordWrite) {
  run.failures.set(entry.subject, reason)
  entry.refused?.(write, reason)
}

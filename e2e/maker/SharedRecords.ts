/*
 * Keeps in memory what test phones push and hands it out page by page. A push sends each operation
 * through take, which gives a record its server id, version and running number, or appends points
 * to a session it knows. A pull selects by that number, so the list must stay in ascending order.
 * A session's record has to arrive before its points, or they are answered with a reason and count
 * as invalid.
 */
import { idOf } from './samples'

interface Operation {
  opId: string
  opType: string
  entityType: string
  localId: string
  pointsPayload?: { sessionId: string; points: object[] }
}

interface Change {
  number: number
  entityType: string
  localId: string
  remoteId: string
  serverVersion: string
}

/** So many changes fit into an answer. */
const page = 2

/** What the user's phones share: folders, what lies in them, and tracks with their points. */
export class SharedRecords {
  /** Each record once, the last changed last. */
  changes: Change[] = []
  private count = 0
  private readonly points = new Map<string, object[]>()
  /** Every other time it only says that all went well. */
  private isTerse = false

  pull(cursor: number) {
    const due = this.changes.filter(({ number }) => number > cursor)
    const changes = due.slice(0, page).map(({ number: _, ...change }) => change)
    // With changes 1, 2 and 3 and cursor 0, the answer holds 1 and 2, nextCursor "2" and hasMore
    // true. When nothing is due, the index is -1 and the cursor comes back unchanged, as text.
    const nextCursor = String(due[changes.length - 1]?.number ?? cursor)
    return { code: 0, msg: 'ok', data: { changes, conflicts: null, hasMore: due.length > page, nextCursor } }
  }

  push(operations: Operation[]) {
    const answers = operations.map(operation => ({ opId: operation.opId, ...this.take(operation) }))
    const invalid = answers.filter(answer => 'reason' in answer)
    const applied = answers.filter(answer => !('reason' in answer))
    // Flipped before the answer is built, so the first push gets the short form and the second the
    // full one.
    this.isTerse = !this.isTerse
    return this.isTerse
      ? { success: true, data: { invalid } }
      : { code: '100', msg: '已处理', data: { applied, invalid, conflicts: null } }
  }

  pointsOf(sessionIds: string[]) {
    return { success: true, data: { rows: sessionIds.flatMap(id => this.points.get(id) ?? []) } }
  }

  private take({ opId: _, opType: __, pointsPayload, ...record }: Operation) {
    if (pointsPayload) {
      const known = this.points.get(pointsPayload.sessionId)
      known?.push(...pointsPayload.points)
      return known ? {} : { reason: '轨迹不存在' }
    }
    const { entityType, localId } = record
    if (entityType === 'track_session' && !this.points.has(localId)) this.points.set(localId, [])
    const isIt = (each: Change) => each.entityType === entityType && each.localId === localId
    const before = this.changes.find(isIt)
    // A record seen before keeps its remoteId and goes from version "1" to "2". A new one takes
    // its id from the count before that rises.
    const told = {
      remoteId: before?.remoteId ?? idOf(30_000 + this.count),
      serverVersion: String(Number(before?.serverVersion ?? 0) + 1),
      updatedAtServer: String(Date.now()),
    }
    const changed = { ...record, ...told, number: ++this.count }
    this.changes = [...this.changes.filter(each => !isIt(each)), changed]
    return told
  }
}

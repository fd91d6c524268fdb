import type { EditTimes } from '../base/editTimes'
import {
  anyRecord,
  anyText,
  isTrue,
  type LooseRecord,
  listOf,
  named,
  optional,
  orElse,
  type RecordOf,
  record,
  text,
  wholeNumber,
} from '../base/readers'
import { uniqueMicroseconds } from '../base/uniqueTime'
import { answer } from '../net/answer'
import { apiGet, apiRequest } from '../net/api'
import type { ApiResult } from '../net/errors'
import { longestSilence } from '../net/fetchReply'
import { logInfo } from '../platform/log'
import { asksByPhone } from '../platform/phoneNetwork'
import { serverCode } from '../shared/serverCode'
import type { PayloadKey, SyncKind } from '../shared/syncKinds'
import { deviceId } from '../store/deviceId'

/** What a phone tells the server of one record; the record itself lies under the key of its kind. */
export interface PushOperation extends Partial<Record<PayloadKey | 'pointsPayload', LooseRecord>> {
  opId: string
  opType: string
  entityType: SyncKind | 'track_point'
  localId: string
  remoteId: string | null
  edits?: EditTimes
  knownAtDeletion?: EditTimes
}

const appliedFields = {
  opId: text,
  serverVersion: optional(wholeNumber),
  updatedAtServer: optional(wholeNumber),
  remoteId: optional(named(['remoteId', 'remoteID'], text)),
}
/** The server's answer to an operation that it has taken. */
export type Applied = RecordOf<typeof appliedFields>

const reason = orElse(named(['reason', 'detail', 'message', 'msg'], text), 'invalid_op')
const refused = orElse(listOf(record({ opId: text, reason })), [])

const readVerdict = record({
  applied: orElse(listOf(record(appliedFields)), []),
  invalid: refused,
  conflicts: refused,
})

const readPage = record({
  changes: orElse(listOf(anyRecord), []),
  conflicts: orElse(listOf(anyRecord), []),
  hasMore: isTrue,
  nextCursor: optional(text),
  /** Only our own server has a name, and only after a backup of it was put back. */
  server: optional(text),
})

/** The server did not do what it was asked for; the message is a text for the user or one of its codes. */
export class SyncRefusal extends Error {}

/** Some servers say 0 where others say 100. */
const isDone = ({ code }: ApiResult) => code === serverCode.success || code === 0

/** About tracks some say so in another way, without a code. */
const isSuccess = (result: ApiResult) => isDone(result) || anyRecord(result)?.success === true

function expectDone(isDone: boolean, { msg }: ApiResult) {
  if (!isDone) throw new SyncRefusal(msg ?? 'unknown_error')
}

/** Fails with a `SyncRefusal`, or when the call was aborted. */
export async function requestPush(ops: PushOperation[], signal: AbortSignal, round: number) {
  const body = { clientRequestId: `mixed_${uniqueMicroseconds()}`, deviceId: deviceId(), ops }
  const result = await answer(apiRequest('/v1/map/sync/push', body, { json: true, signal }))
  logAnswer(`action=push_mixed | round=${round} | batchSize=${ops.length}`, result)
  expectDone(isSuccess(result), result)
  return readVerdict(anyRecord(result.data) ?? {})!
}

/** The next changes after those that the cursor stands for; without one, all from the first. */
export async function requestPullPage(cursor: string | undefined, signal: AbortSignal, round: number) {
  const query = { limit: 500, ...(cursor && { cursor }) }
  const result = await answer(apiGet('/v1/map/sync/pull', query, { signal }))
  logAnswer(`action=pull_delta | round=${round} | cursor=${cursor ?? ''} | limit=500`, result)
  expectDone(isDone(result), result)
  return readPage(anyRecord(result.data) ?? {})!
}

/** Milliseconds that a weak line takes for a point. A phone gets them all in one piece, and hears nothing before. */
const perPoint = asksByPhone ? 20 : 0

/** The stored points of these tracks, as the server has them. A track comes whole, though it has lasted for days. */
export async function fetchTrackPoints(
  tracks: readonly { id: string; pointCount: number }[],
  signal: AbortSignal,
): Promise<unknown[]> {
  const form = { sessionIds: tracks.map(({ id }) => id).join(',') }
  const patience = tracks.reduce((sum, { pointCount }) => sum + pointCount * perPoint, longestSilence)
  const result = await answer(apiRequest('/v1/map/track/points', form, { signal, patience }))
  expectDone(isSuccess(result), result)
  const lists = [
    result.data,
    ...['points', 'rows', 'list', 'items', 'data'].map(key => anyRecord(result.data)?.[key]),
  ]
  return lists.find(Array.isArray) ?? []
}

function logAnswer(question: string, { code, msg, data }: ApiResult) {
  const fields = anyRecord(data) ?? {}
  const counts = ['applied', 'invalid', 'conflicts', 'changes'].map(
    name => `${name}=${listOf(anyRecord, Infinity)(fields[name])?.length ?? 0}`,
  )
  const cursor = anyText(fields.nextCursor)
  const parts = [question, `code=${code}`, `msg=${msg ?? 'unknown_error'}`, ...counts]
  parts.push(`hasMore=${fields.hasMore === true}`, ...(cursor ? [`nextCursor=${cursor}`] : []))
  logInfo(`[MapSync][ResponseMeta] ${parts.join(' | ')}`)
}

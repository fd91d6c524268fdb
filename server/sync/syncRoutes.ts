import { clamp } from '../../src/base/numbers'
import { anyRecord, type LooseRecord, listOf, oneOf, text, wholeNumber } from '../../src/base/readers'
import { photosField, type SyncKind, syncKinds } from '../../src/store/syncKinds'
import { refuse, serverAddress } from '../answers'
import type { ServerParts } from '../api'
import type { StoredRecord, TrackPart } from './syncRecords'

const mostOperations = 200
const mostSessions = 80

const readKind = oneOf(...(Object.keys(syncKinds) as SyncKind[]))

/** Keeps what users have on their maps the same on all of their phones. */
export function syncRoutes({ api, database, syncRecords, now }: ServerParts) {
  api.get('/v1/map/sync/pull', { signedIn: true }, ({ params, user, request }) => {
    const host = serverAddress(request)
    const limit = clamp(params.whole('limit') ?? 500, 1, 500)
    const cursor = params.whole('cursor') ?? 0
    const found = syncRecords.changesAfter(user.id, cursor, limit + 1)
    const changes = found.slice(0, limit)
    return {
      changes: changes.map(record => changeOf(record, host)),
      conflicts: [],
      hasMore: found.length > limit,
      nextCursor: String(changes.at(-1)?.change ?? cursor),
    }
  })

  const push = { signedIn: true, kind: 'backup', mostBytes: 8 * 1024 * 1024 } as const
  api.post('/v1/map/sync/push', push, ({ params, user }) => {
    const operations = listOf(anyRecord, mostOperations + 1)(params.all.ops) ?? refuse('请求内容无法识别')
    if (operations.length > mostOperations) refuse('一次提交的内容过多')
    const answer = { applied: [] as object[], invalid: [] as object[], conflicts: [] as object[] }
    database.transaction(() => {
      syncRecords.forgetOldOperations(user.id)
      for (const operation of operations) {
        const opId = text(operation.opId) ?? ''
        const applied = opId && apply(user.id, opId, operation)
        if (!applied) answer.invalid.push({ opId, reason: '内容不完整' })
        else if (applied === 'older') answer.conflicts.push({ opId, reason: '云端已有更新的版本' })
        else answer.applied.push({ opId, ...applied })
      }
    })
    return answer
  })

  api.post('/v1/map/track/points', { signedIn: true }, ({ params, user }) => {
    const ids = [...new Set((params.text('sessionIds') ?? '').split(',').filter(Boolean))]
    if (ids.length > mostSessions) refuse('一次查询的轨迹过多')
    return ids.flatMap(id => syncRecords.pointsOf(user.id, id))
  })

  function apply(userId: number, opId: string, operation: LooseRecord) {
    if (operation.entityType === 'track_point') {
      const part = trackPartOf(opId, operation)
      return part && syncRecords.applyPoints(userId, part)
    }
    const entityType = readKind(operation.entityType)
    const payload = entityType && anyRecord(operation[syncKinds[entityType].payload])
    const localId = text(operation.localId)
    if (!payload || !localId) return undefined
    const deletedAt = wholeNumber(payload.deletedAt) ?? (/delete$/.test(String(operation.opType)) ? now() : 0)
    return syncRecords.apply(userId, { opId, entityType, localId, payload, deletedAt }) ?? 'older'
  }
}

const changeOf = ({ payload, change: _, remoteId, deletedAt, ...record }: StoredRecord, host: string) => ({
  ...record,
  remoteId: remoteId ?? null,
  deletedAt: deletedAt ?? null,
  [syncKinds[record.entityType].payload]: withWholeAddresses(payload, record.entityType, host),
})

/** Phones take a photo by its whole address only; the sample world's pictures are known by their paths. */
function withWholeAddresses(payload: LooseRecord, kind: SyncKind, host: string): LooseRecord {
  const field = photosField(kind)
  const photos = field && listOf(text)(payload[field])
  if (!photos) return payload
  return { ...payload, [field]: photos.map(each => (each.startsWith('/') ? host + each : each)) }
}

function trackPartOf(opId: string, operation: LooseRecord): TrackPart | undefined {
  const payload = anyRecord(operation.pointsPayload)
  const sessionId = text(payload?.sessionId)
  const points = listOf(anyRecord)(payload?.points)
  if (!sessionId || !points) return undefined
  return {
    opId,
    sessionId,
    points: points.flatMap(point => {
      const seq = wholeNumber(point.seq) ?? 0
      return seq > 0 ? [{ seq, point }] : []
    }),
  }
}

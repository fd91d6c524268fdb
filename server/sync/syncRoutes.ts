/*
 * Serves the calls by which phones push what was changed on them, pull the changes of their user
 * and fetch the points of tracks. A push is read one operation at a time and handed to
 * syncRecords, which decides what holds; a pull walks through numbered changes, and its cursor
 * says where to go on. A cursor works only on the server that gave it, and isBehindCloud reads it
 * in the same way.
 */
import { hourMs } from '../../src/base/chinaTime'
import { readEditTimes } from '../../src/base/editTimes'
import { clamp } from '../../src/base/numbers'
import { anyRecord, type LooseRecord, listOf, oneOf, text, wholeNumber } from '../../src/base/readers'
import { type SyncKind, syncKinds } from '../../src/shared/syncKinds'
import { refuse, serverAddress } from '../answers'
import type { ServerParts } from '../api'
import type { Params } from '../params'
import { regularly } from '../regularly'
import { serverName } from '../restoredServer'
import { type StoredRecord, type TrackPart, withPhotos } from './syncRecords'

const mostOperations = 200
const mostSessions = 80

/** Of a record, and so many edits. Real ones have a few dozen; half a million hold up everybody for seconds. */
const mostFields = 2000

/**
 * Read once while loading: a kind that joins syncKinds later would be turned away as invalid.
 */
const readKind = oneOf(...(Object.keys(syncKinds) as SyncKind[]))

/** Keeps what users have on their maps the same on all of their phones. */
export function syncRoutes({ app, api, database, syncRecords, now }: ServerParts) {
  const stop = regularly(hourMs, () => syncRecords.forgetDeleted())
  app.addHook('onClose', async () => stop())

  api.get('/v1/map/sync/pull', { signedIn: true }, ({ params, user, request }) => {
    const host = serverAddress(request)
    const limit = clamp(params.whole('limit') ?? 500, 1, 500)
    const server = serverName(database)
    const after = changeIn(params.text('cursor'), server)
    const { changes, hasMore } = syncRecords.changesAfter(user.id, after, limit)
    // An empty page hands back the place that was asked from, so the phone doesn't start over.
    return {
      changes: changes.map(record => changeOf(user.id, record, host)),
      conflicts: [],
      hasMore,
      nextCursor: cursorAt(changes.at(-1)?.change ?? after, server),
      server,
    }
  })

  const push = { signedIn: true, kind: 'backup', mostBytes: 8 * 1024 * 1024 } as const
  api.post('/v1/map/sync/push', push, ({ params, user }) => {
    // Lets one operation more than allowed through, so that the check below can tell a list that
    // is too long from a full one.
    const operations = listOf(anyRecord, mostOperations + 1)(params.all.ops) ?? refuse('请求内容无法识别')
    if (operations.length > mostOperations) refuse('一次提交的内容过多')
    const deviceId = text(params.all.deviceId)?.slice(0, 64)
    const answer = { applied: [] as object[], invalid: [] as object[], conflicts: [] as object[] }
    database.transaction(() => {
      syncRecords.forgetOldOperations(user.id)
      for (const operation of operations) {
        const opId = text(operation.opId) ?? ''
        // An operation without an opId is not even tried. One that can't be read is listed as
        // invalid instead of throwing, so the others of the push are still stored.
        const applied = opId && apply(user.id, opId, operation, deviceId)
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

  // Has three outcomes, which the push sorts into its lists: undefined for what can't be read,
  // 'older' when syncRecords gives nothing back for a record, otherwise the fields of the answer.
  function apply(userId: number, opId: string, operation: LooseRecord, deviceId?: string) {
    if (operation.entityType === 'track_point') {
      const part = trackPartOf(opId, operation)
      return part && syncRecords.applyPoints(userId, part)
    }
    const entityType = readKind(operation.entityType)
    const payload = entityType && anyRecord(operation[syncKinds[entityType].payload])
    const localId = text(operation.localId)
    if (!payload || !localId) return undefined
    // Counted before readEditTimes goes through the edits. Only the fields of these three records
    // themselves count, not those nested in them.
    const told = [payload, anyRecord(operation.edits), anyRecord(operation.knownAtDeletion)]
    if (told.some(record => record && Object.keys(record).length > mostFields)) return undefined
    // A date in the payload comes first, whatever the opType: 5 stays 5. Without one, an opType
    // such as 'folder_delete' takes the present time, and 0 means that the record lives.
    const deletedAt = wholeNumber(payload.deletedAt) ?? (/delete$/.test(String(operation.opType)) ? now() : 0)
    const edits = readEditTimes(operation.edits)
    const knownAtDeletion = readEditTimes(operation.knownAtDeletion)
    const pushed = { opId, entityType, localId, payload, deletedAt, edits, knownAtDeletion, deviceId }
    return syncRecords.apply(userId, pushed) ?? 'older'
  }

  function changeOf(userId: number, stored: StoredRecord, host: string) {
    const { payload, change: _, remoteId, deletedAt, ...record } = stored
    // Phones take a photo by its whole address only.
    const whole = (photo: string) => (photo.startsWith('/') ? host + photo : photo)
    // JSON leaves out undefined, so null keeps both fields in the answer.
    return {
      ...record,
      remoteId: remoteId ?? null,
      deletedAt: deletedAt ?? null,
      [syncKinds[record.entityType].payload]: withPhotos(record.entityType, payload, whole),
      ...(record.entityType === 'track_session' && {
        pointsThere: syncRecords.countPoints(userId, record.localId),
      }),
    }
  }
}

/** Whether another of the user's phones has told anything that the asking one has yet to fetch. */
export function isBehindCloud(
  { database, syncRecords }: ServerParts,
  userId: number,
  params: Params,
): boolean {
  // A phone that gives no deviceId hears false, as its own changes can't be told from those of
  // others.
  const deviceId = params.text('deviceId')
  const change = changeIn(params.text('cursor'), serverName(database))
  return deviceId !== undefined && syncRecords.hasNews(userId, change, deviceId)
}

/** After a restore the numbers of changes mean others than before, so the cursor bears the server's name. */
const cursorAt = (change: number, server?: string) => (server ? `${server}.${change}` : String(change))

/** 0, before the first, for a cursor that another server has given. */
function changeIn(cursor = '', server?: string): number {
  const change = wholeNumber(cursor.split('.').at(-1)) ?? 0
  // Building the cursor anew checks name and number at once: 'x.7' is 7 on server x but 0 on
  // server y, and an empty cursor is 0 too.
  return cursor === cursorAt(change, server) ? change : 0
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
      // Numbers start at 1; 0 stands for one that can't be read, and its point is dropped while
      // the rest of the part holds.
      const seq = wholeNumber(point.seq) ?? 0
      return seq > 0 ? [{ seq, point }] : []
    }),
  }
}

import { dayMs } from '../../src/base/chinaTime'
import { type EditTimes, notAfter } from '../../src/base/editTimes'
import { type KnownState, mergeRecords, withDates } from '../../src/base/mergeRecords'
import { photoPath } from '../../src/base/photoPath'
import { type LooseRecord, listOf, text, wholeNumber } from '../../src/base/readers'
import { fieldsInParts, isPlain, photosField, type SyncKind } from '../../src/shared/syncKinds'
import type { Database } from '../database'

/** What a phone says of one of its records. */
interface PushedRecord {
  opId: string
  entityType: SyncKind
  localId: string
  payload: LooseRecord
  /** 0 for one that is there. */
  deletedAt: number
  /** Missing where a phone doesn't date its changes. */
  edits?: EditTimes
  knownAtDeletion?: EditTimes
  /** Of the phone. */
  deviceId?: string
}

export interface TrackPart {
  opId: string
  sessionId: string
  points: { seq: number; point: LooseRecord }[]
}

export interface Applied {
  /** Missing for kinds that are known by the phones' ids alone. */
  remoteId?: string
  serverVersion: number
  /** Milliseconds, as all times here. */
  updatedAtServer: number
}

export interface StoredRecord extends Applied {
  entityType: SyncKind
  localId: string
  deletedAt?: number
  payload: LooseRecord
  edits: EditTimes
  knownAtDeletion?: EditTimes
  /** Numbers the changes of an account; a record bears the number of its last one. */
  change: number
}

const tables = `
  CREATE TABLE sync_records (
    id INTEGER PRIMARY KEY AUTOINCREMENT, user_id INTEGER NOT NULL, entity_type TEXT NOT NULL,
    local_id TEXT NOT NULL, version INTEGER NOT NULL, updated_at INTEGER NOT NULL, deleted_at INTEGER,
    payload TEXT NOT NULL, change INTEGER NOT NULL,
    -- JSON. They name photos that were taken off, too, which must not count as in use: hence no TEXT.
    edits BLOB NOT NULL, known_at_deletion BLOB,
    -- Which phone has told the last change.
    deleted_since INTEGER, device_id TEXT, UNIQUE (user_id, entity_type, local_id));
  CREATE UNIQUE INDEX sync_changes ON sync_records (user_id, change);
  CREATE INDEX deleted_sync_records ON sync_records (deleted_since) WHERE deleted_since IS NOT NULL;
  CREATE TABLE sync_operations (
    user_id INTEGER NOT NULL, op_id TEXT NOT NULL, remote_id TEXT, version INTEGER NOT NULL,
    updated_at INTEGER NOT NULL, PRIMARY KEY (user_id, op_id)) WITHOUT ROWID;
  CREATE TABLE track_points (
    user_id INTEGER NOT NULL, session_id TEXT NOT NULL, seq INTEGER NOT NULL, point TEXT NOT NULL,
    PRIMARY KEY (user_id, session_id, seq)) WITHOUT ROWID;
`

/**
 * Milliseconds after which what was deleted goes for good. Only phones that the server has told of it know a record then;
 * one that has changed it meanwhile brings it back whole, but has maybe never had the points of a track.
 */
const deletedKept = { record: 30 * dayMs, points: 400 * dayMs }

/** That it is gone has to reach phones that come back after years. */
const emptyDeleted = `
  UPDATE sync_records SET payload = json_object('updatedAt', payload -> 'updatedAt')
    WHERE deleted_since < ? AND payload <> json_object('updatedAt', payload -> 'updatedAt')`

const forgetPoints = `
  DELETE FROM track_points WHERE (user_id, session_id) IN (
    SELECT user_id, local_id FROM sync_records WHERE deleted_since < ? AND entity_type = 'track_session')`

/** Milliseconds. A phone that repeats an older operation is told that there is a newer version, and takes that over. */
const operationsKept = 30 * dayMs

const columns = `
  id, entity_type AS entityType, local_id AS localId, version AS serverVersion, updated_at AS updatedAtServer,
  deleted_at AS deletedAt, payload, edits, known_at_deletion AS knownAtDeletion, change`

type Written = 'payload' | 'edits' | 'knownAtDeletion'
type Row = Omit<StoredRecord, Written | 'remoteId'> & { id: number } & Record<Written, string>

/** What users keep on their map, for all of their phones: each record once, in its newest state. */
export class SyncRecords {
  constructor(
    private readonly database: Database,
    private readonly now: () => number,
  ) {
    database.tables('sync', [tables])
  }

  /** Nothing when a phone that doesn't date its edits did not know the newest version. */
  apply(userId: number, pushed: PushedRecord, now = this.now()): Applied | undefined {
    const { opId, entityType, localId, deletedAt, edits, knownAtDeletion } = pushed
    const payload = withPhotos(entityType, pushed.payload, photoPath)
    const updatedAt = Math.min(wholeNumber(payload.updatedAt) ?? now, now)
    const record: LooseRecord = { ...payload, updatedAt, deletedAt: deletedAt || null }
    const stored = this.find(userId, entityType, localId)
    const merge = (state: KnownState) => this.merge(userId, pushed, state, now, stored)
    if (edits) {
      const known = knownAtDeletion && notAfter(now, knownAtDeletion, stored?.edits)
      return merge({ record, edits: notAfter(now, edits, stored?.edits), knownAtDeletion: known })
    }
    // Phones make ids of the time, and some tell it only in milliseconds.
    return this.once(userId, `${opId} ${localId}`, () => {
      if (!stored) return merge({ record, edits: {} })
      // What the phone has missed comes with its next pull.
      if (isPlain(entityType) && updatedAt <= stored.updatedAtServer) return appliedOf(stored)
      if (!isPlain(entityType) && baseVersionOf(record) < stored.serverVersion) return undefined
      return merge(withDates(record, stateOf(stored), updatedAt, fieldsInParts(entityType)))
    })
  }

  applyPoints(userId: number, { opId, sessionId, points }: TrackPart): Applied {
    return this.once(userId, opId, () => {
      const sql = 'INSERT OR REPLACE INTO track_points VALUES (?, ?, ?, ?)'
      for (const { seq, point } of points)
        this.database.run(sql, userId, sessionId, seq, JSON.stringify(point))
      return { serverVersion: 1, updatedAtServer: this.now() }
    })
  }

  forgetOldOperations(userId: number) {
    const sql = 'DELETE FROM sync_operations WHERE user_id = ? AND updated_at < ?'
    this.database.run(sql, userId, this.now() - operationsKept)
  }

  forgetDeleted() {
    const now = this.now()
    this.database.runIfPossible(emptyDeleted, now - deletedKept.record)
    this.database.runIfPossible(forgetPoints, now - deletedKept.points)
  }

  /** The next ones, in the order in which they happened. */
  changesAfter(userId: number, change: number, most: number): { changes: StoredRecord[]; hasMore: boolean } {
    const sql = `SELECT ${columns} FROM sync_records WHERE user_id = ? AND change > ? ORDER BY change LIMIT ?`
    const found = this.database.all<Row>(sql, userId, change, most + 1)
    return { changes: found.slice(0, most).map(read), hasMore: found.length > most }
  }

  /** Whether another phone has told anything since. */
  hasNews(userId: number, change: number, deviceId: string): boolean {
    const sql = 'SELECT 1 FROM sync_records WHERE user_id = ? AND change > ? AND device_id <> ?'
    return this.database.has(sql, userId, change, deviceId)
  }

  /** Those that are there. */
  countThings(userId: number) {
    return this.database.get<{ markers: number; measures: number; tracks: number }>(
      `SELECT count(*) FILTER (WHERE entity_type = 'map_object' AND type = 'marker') AS markers,
        count(*) FILTER (WHERE entity_type = 'map_object' AND type <> 'marker') AS measures,
        count(*) FILTER (WHERE entity_type = 'track_session') AS tracks
      FROM (SELECT entity_type, coalesce(payload ->> 'objectType', 'marker') AS type
        FROM sync_records WHERE user_id = ? AND deleted_at IS NULL)`,
      userId,
    )
  }

  /** They go with their track, and come back with it: what phones say of their deletion doesn't count. */
  pointsOf(userId: number, sessionId: string): LooseRecord[] {
    const sql = 'SELECT point FROM track_points WHERE user_id = ? AND session_id = ? ORDER BY seq'
    const found = this.database.all<{ point: string }>(sql, userId, sessionId)
    return found.map(({ point }) => ({ ...JSON.parse(point), deletedAt: null }))
  }

  /** From the first on without a gap. */
  countPoints(userId: number, sessionId: string): number {
    const sql =
      'SELECT count(*) AS count, max(seq) AS last FROM track_points WHERE user_id = ? AND session_id = ?'
    const { count, last } = this.database.get<{ count: number; last?: number }>(sql, userId, sessionId)!
    return count === last ? count : 0
  }

  private find(userId: number, entityType: SyncKind, localId: string): StoredRecord | undefined {
    const sql = `SELECT ${columns} FROM sync_records WHERE user_id = ? AND entity_type = ? AND local_id = ?`
    const row = this.database.get<Row>(sql, userId, entityType, localId)
    return row && read(row)
  }

  /** Whatever comes late or twice has been taken in already, and changes nothing. */
  private merge(
    userId: number,
    { entityType, localId, payload, deviceId }: PushedRecord,
    pushed: KnownState,
    now: number,
    stored?: StoredRecord,
  ): Applied {
    const before = stored && stateOf(stored)
    const merged = before ? mergeRecords(before, pushed) : pushed
    if (stored && JSON.stringify(merged) === JSON.stringify(before)) return appliedOf(stored)
    const { record, edits, knownAtDeletion } = merged
    const { change = 0 } = this.database.get<{ change?: number }>(
      'SELECT max(change) AS change FROM sync_records WHERE user_id = ?',
      userId,
    )!
    const updatedAt = isPlain(entityType) ? wholeNumber(record.updatedAt) : now
    this.database.run(
      `INSERT INTO sync_records VALUES (NULL, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)
        ON CONFLICT (user_id, entity_type, local_id) DO UPDATE SET version = excluded.version,
        updated_at = excluded.updated_at, deleted_at = excluded.deleted_at, payload = excluded.payload,
        change = excluded.change, edits = excluded.edits, known_at_deletion = excluded.known_at_deletion, device_id = excluded.device_id,
        deleted_since = iif(excluded.deleted_at IS NULL, NULL, coalesce(deleted_since, excluded.deleted_since))`,
      ...[userId, entityType, localId, (stored?.serverVersion ?? 0) + 1, updatedAt],
      wholeNumber(record.deletedAt) || undefined,
      // Phones know by it which of their changes was the last.
      JSON.stringify({ ...record, syncMeta: payload.syncMeta }),
      ...[change + 1, JSON.stringify(edits), knownAtDeletion && JSON.stringify(knownAtDeletion)],
      ...[record.deletedAt ? this.now() : undefined, deviceId],
    )
    return appliedOf(this.find(userId, entityType, localId)!)
  }

  private once<T extends Applied | undefined>(userId: number, opId: string, work: () => T): Applied | T {
    const known = this.database.get<Applied>(
      `SELECT remote_id AS remoteId, version AS serverVersion, updated_at AS updatedAtServer
        FROM sync_operations WHERE user_id = ? AND op_id = ?`,
      ...[userId, opId],
    )
    if (known) return known
    const done = work()
    if (done)
      this.database.run(
        'INSERT INTO sync_operations VALUES (?, ?, ?, ?, ?)',
        ...[userId, opId, done.remoteId, done.serverVersion, done.updatedAtServer],
      )
    return done
  }
}

const appliedOf = ({ remoteId, serverVersion, updatedAtServer }: Applied): Applied => ({
  remoteId,
  serverVersion,
  updatedAtServer,
})

/** The server's version that the phone knew when it changed the record; 0 for one that it has never sent. */
const baseVersionOf = ({ syncMeta }: LooseRecord) =>
  wholeNumber((syncMeta as LooseRecord | undefined)?.baseVersion) ?? 0

/** The record with the addresses of its photos changed in this way. */
export function withPhotos(kind: SyncKind, payload: LooseRecord, change: (address: string) => string) {
  const field = photosField(kind)
  const photos = field && listOf(text)(payload[field])
  return photos ? { ...payload, [field]: photos.map(change) } : payload
}

const stateOf = ({ payload, deletedAt, edits, knownAtDeletion }: StoredRecord): KnownState => ({
  record: { ...payload, deletedAt: deletedAt ?? null },
  edits,
  knownAtDeletion,
})

const read = ({ id, payload, edits, knownAtDeletion, ...row }: Row): StoredRecord => ({
  ...row,
  remoteId: isPlain(row.entityType) ? undefined : String(id),
  payload: withPhotos(row.entityType, JSON.parse(payload), photoPath),
  edits: JSON.parse(edits),
  knownAtDeletion: knownAtDeletion === undefined ? undefined : JSON.parse(knownAtDeletion),
})

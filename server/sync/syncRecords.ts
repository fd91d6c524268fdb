import { dayMs } from '../../src/base/chinaTime'
import { type LooseRecord, wholeNumber } from '../../src/base/readers'
import { type SyncKind, syncKinds } from '../../src/store/syncKinds'
import type { Users } from '../account/users'
import type { Database } from '../database'

/** What a phone says of one of its records. */
interface PushedRecord {
  opId: string
  entityType: SyncKind
  localId: string
  payload: LooseRecord
  /** 0 for one that is there. */
  deletedAt: number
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
  /** Numbers the changes of an account; a record bears the number of its last one. */
  change: number
}

const tables = `
  CREATE TABLE sync_records (
    id INTEGER PRIMARY KEY AUTOINCREMENT, user_id INTEGER NOT NULL, entity_type TEXT NOT NULL,
    local_id TEXT NOT NULL, version INTEGER NOT NULL, updated_at INTEGER NOT NULL, deleted_at INTEGER,
    payload TEXT NOT NULL, change INTEGER NOT NULL, UNIQUE (user_id, entity_type, local_id));
  CREATE UNIQUE INDEX sync_changes ON sync_records (user_id, change);
  CREATE TABLE sync_operations (
    user_id INTEGER NOT NULL, op_id TEXT NOT NULL, remote_id TEXT, version INTEGER NOT NULL,
    updated_at INTEGER NOT NULL, PRIMARY KEY (user_id, op_id)) WITHOUT ROWID;
  CREATE TABLE track_points (
    user_id INTEGER NOT NULL, session_id TEXT NOT NULL, seq INTEGER NOT NULL, point TEXT NOT NULL,
    PRIMARY KEY (user_id, session_id, seq)) WITHOUT ROWID;
`

/** Milliseconds. A phone that repeats an older operation is told that there is a newer version, and takes that over. */
const operationsKept = 30 * dayMs

const columns = `
  id, entity_type AS entityType, local_id AS localId, version AS serverVersion, updated_at AS updatedAtServer,
  deleted_at AS deletedAt, payload, change`

type Row = Omit<StoredRecord, 'payload' | 'remoteId'> & { id: number; payload: string }

/** What users keep on their map, for all of their phones: each record once, in its newest state. */
export class SyncRecords {
  constructor(
    private readonly database: Database,
    users: Users,
    private readonly now: () => number,
  ) {
    database.tables('sync', [tables])
    users.haveRowsIn('sync_records', 'sync_operations', 'track_points')
  }

  /** Nothing when the phone did not know the newest version. An operation that was taken before changes nothing. */
  apply(userId: number, record: PushedRecord, now = this.now()): Applied | undefined {
    // Phones make ids of the time, and some tell it only in milliseconds.
    return this.once(userId, `${record.opId} ${record.localId}`, () => {
      const stored = this.find(userId, record.entityType, record.localId)
      const byTime = newestWins(record.entityType)
      const updatedAt = byTime ? (wholeNumber(record.payload.updatedAt) ?? 0) : now
      // What the phone has missed comes with its next pull.
      if (stored && byTime && updatedAt <= stored.updatedAtServer) return appliedOf(stored)
      if (stored && !byTime && baseVersionOf(record.payload) < stored.serverVersion) return undefined
      return this.store(userId, record, updatedAt, stored)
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

  /** In the order in which they happened. */
  changesAfter(userId: number, change: number, most: number): StoredRecord[] {
    const sql = `SELECT ${columns} FROM sync_records WHERE user_id = ? AND change > ? ORDER BY change LIMIT ?`
    return this.database.all<Row>(sql, userId, change, most).map(read)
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

  pointsOf(userId: number, sessionId: string): LooseRecord[] {
    const sql = 'SELECT point FROM track_points WHERE user_id = ? AND session_id = ? ORDER BY seq'
    return this.database.all<{ point: string }>(sql, userId, sessionId).map(({ point }) => JSON.parse(point))
  }

  private find(userId: number, entityType: SyncKind, localId: string): StoredRecord | undefined {
    const sql = `SELECT ${columns} FROM sync_records WHERE user_id = ? AND entity_type = ? AND local_id = ?`
    const row = this.database.get<Row>(sql, userId, entityType, localId)
    return row && read(row)
  }

  /** Fields that this phone's version of the app doesn't know stay for those that do. */
  private store(userId: number, pushed: PushedRecord, updatedAt: number, stored?: StoredRecord): Applied {
    const { entityType, localId, payload, deletedAt } = pushed
    const { change = 0 } = this.database.get<{ change?: number }>(
      'SELECT max(change) AS change FROM sync_records WHERE user_id = ?',
      userId,
    )!
    this.database.run(
      `INSERT INTO sync_records VALUES (NULL, ?, ?, ?, ?, ?, ?, ?, ?)
        ON CONFLICT (user_id, entity_type, local_id) DO UPDATE SET version = excluded.version,
        updated_at = excluded.updated_at, deleted_at = excluded.deleted_at, payload = excluded.payload,
        change = excluded.change`,
      ...[userId, entityType, localId, (stored?.serverVersion ?? 0) + 1, updatedAt],
      deletedAt || undefined,
      ...[JSON.stringify({ ...stored?.payload, ...payload }), change + 1],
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

/** Records of such a kind are replaced as a whole: the later change wins, whatever its phone knew. */
const newestWins = (kind: SyncKind) => syncKinds[kind].merge === 'newest'

const read = ({ id, payload, ...row }: Row): StoredRecord => ({
  ...row,
  remoteId: newestWins(row.entityType) ? undefined : String(id),
  payload: JSON.parse(payload),
})

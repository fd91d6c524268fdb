import type { Database } from '../database'
import type { FishingMethod } from '../world/fish/species'

export interface Report {
  id: number
  userId: number
  placeId: number
  speciesId: string
  method: FishingMethod
  /** Of China, yyyy-MM-dd. */
  day: string
  /** Milliseconds. */
  createdAt: number
  /** 1: went fishing; 0: did not; 2: never said. */
  fishingStatus: 0 | 1 | 2
}

const tables = `
  CREATE TABLE reports (
    id INTEGER PRIMARY KEY AUTOINCREMENT, user_id INTEGER NOT NULL, place_id INTEGER NOT NULL,
    species_id TEXT NOT NULL, method TEXT NOT NULL, day TEXT NOT NULL, created_at INTEGER NOT NULL,
    fishing_status INTEGER NOT NULL);
  CREATE INDEX reports_of_user ON reports (user_id, created_at);
`

const columns = `
  reports.id, user_id AS userId, place_id AS placeId, species_id AS speciesId, method, day,
  created_at AS createdAt, fishing_status AS fishingStatus`

/** A report whose place is gone says nothing any more. */
const ofUser = 'FROM reports JOIN places ON places.id = place_id WHERE user_id = ?'

/** For which day, place and species somebody asked how the fishing would be. */
export class Reports {
  constructor(private readonly database: Database) {
    database.tables('reports', [tables])
  }

  add({ userId, placeId, speciesId, method, day, createdAt, fishingStatus }: Omit<Report, 'id'>) {
    const row = [userId, placeId, speciesId, method, day, createdAt, fishingStatus]
    this.database.run('INSERT INTO reports VALUES (NULL, ?, ?, ?, ?, ?, ?, ?)', ...row)
  }

  /** Nothing for a report of somebody else. */
  find(userId: number, id = 0): Report | undefined {
    return this.database.get(`SELECT ${columns} ${ofUser} AND reports.id = ?`, userId, id)
  }

  /** Newest first; pages count from 1. */
  page(userId: number, page: number, size: number): Report[] {
    const sql = `SELECT ${columns} ${ofUser} ORDER BY created_at DESC LIMIT ? OFFSET ?`
    return this.database.all(sql, userId, size, (page - 1) * size)
  }

  count(userId: number): number {
    return this.database.get<{ n: number }>(`SELECT count(*) AS n ${ofUser}`, userId)?.n ?? 0
  }
}

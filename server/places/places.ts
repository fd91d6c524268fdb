import { type Wgs84, wgs84 } from '../../src/base/coordinates'
import type { PlaceKind } from '../../src/shared/placeKind'
import type { Database } from '../database'

export interface Place {
  /** Unique over all kinds, and over waters and tide stations as well. */
  id: number
  kind: PlaceKind
  name: string
  position: Wgs84
  address: string
  about: AboutPlace
}

/** What else the page of a place tells; each fact goes into the answer as it is, under its name here. */
export interface AboutPlace {
  /** Addresses on the image host. */
  picList?: string[]
  [fact: string]: unknown
}

const tables = `
  CREATE TABLE places (
    id INTEGER PRIMARY KEY AUTOINCREMENT, kind INTEGER NOT NULL, name TEXT NOT NULL,
    lat REAL NOT NULL, lng REAL NOT NULL, address TEXT NOT NULL, about TEXT NOT NULL);
  CREATE INDEX places_of_kind ON places (kind);
  -- The numbers below belong to the sample world, to waters and to tide stations.
  INSERT INTO sqlite_sequence (name, seq) VALUES ('places', 1000000);
`

/** Nobody's in particular: they hold also when the account goes of whoever has sent or accepted them. */
const decisions = `
  CREATE TABLE place_decisions (
    place_id INTEGER PRIMARY KEY, facts TEXT NOT NULL,
    decided_at INTEGER NOT NULL DEFAULT (unixepoch('subsec') * 1000));
`

/** What people have decided of a place. They know better than the sample world. */
export interface PlaceDecision extends Partial<Omit<Place, 'id'>> {
  isGone?: boolean
}

const joined = <T extends PlaceDecision>(first: T, ...later: PlaceDecision[]): T => ({
  ...Object.assign({}, first, ...later),
  about: Object.assign({}, ...[first, ...later].map(({ about }) => about)),
})

type PlaceRow = Omit<Place, 'position' | 'about'> & { lat: number; lng: number; about: string }

/** Where people fish and what they need for it; all maps, lists and searches get their places here. */
export class Places {
  constructor(private readonly database: Database) {
    database.tables('places', [tables])
    database.tables('place decisions', [decisions])
  }

  /** Without an id it gets a new one; with one it replaces the place that had it. */
  add({ id, kind, name, position: { lat, lng }, address, about }: Omit<Place, 'id'> & { id?: number }) {
    const sql = 'INSERT OR REPLACE INTO places VALUES (?, ?, ?, ?, ?, ?, ?)'
    return Number(
      this.database.run(sql, id, kind, name, lat, lng, address, JSON.stringify(about)).lastInsertRowid,
    )
  }

  /** Each fact holds until people decide otherwise. A place that is gone keeps them all, so that it can come back. */
  decide(id: number, decision: PlaceDecision) {
    const before = decision.isGone ? (this.find(id) ?? {}) : {}
    const facts = joined(before, this.decisionOn(id), decision)
    const sql = 'INSERT OR REPLACE INTO place_decisions (place_id, facts) VALUES (?, ?)'
    this.database.transaction(() => {
      this.database.run(sql, id, JSON.stringify(facts))
      this.settle(id)
    })
  }

  private decisionOn(id: number): PlaceDecision {
    const sql = 'SELECT facts FROM place_decisions WHERE place_id = ?'
    return JSON.parse(this.database.get<{ facts: string }>(sql, id)?.facts ?? '{}')
  }

  isGone = (id: number): boolean => this.decisionOn(id).isGone ?? false

  /** The place as people want it; missing where they want none. */
  asDecided(place: Place): Place | undefined {
    const { isGone, ...decided } = joined<Place & PlaceDecision>(place, this.decisionOn(place.id))
    return isGone ? undefined : decided
  }

  /** Lets hold what has been decided. */
  settle(id: number) {
    const place = this.asDecided({ ...this.find(id), id } as Place)
    if (place) this.add(place)
    else this.database.run('DELETE FROM places WHERE id = ?', id)
  }

  /** Of any kind, unless one is named. */
  find(id = 0, kind?: PlaceKind): Place | undefined {
    const [place] = this.read('WHERE id = ?', id)
    return kind === undefined || place?.kind === kind ? place : undefined
  }

  ofKind(kind: number): Place[] {
    return this.read('WHERE kind = ?', kind)
  }

  /** In a square that reaches so many metres each way, or a little more. */
  around({ lat, lng }: Wgs84, metres: number): Place[] {
    const north = metres / 110_000
    const east = north / Math.cos((lat * Math.PI) / 180)
    const condition = 'WHERE lat BETWEEN ? AND ? AND lng BETWEEN ? AND ?'
    return this.read(condition, lat - north, lat + north, lng - east, lng + east)
  }

  all(): Place[] {
    return this.read('')
  }

  private read(condition: string, ...values: number[]): Place[] {
    return this.database
      .all<PlaceRow>(`SELECT * FROM places ${condition} ORDER BY id`, ...values)
      .map(({ lat, lng, about, ...row }) => ({ ...row, position: wgs84(lat, lng), about: JSON.parse(about) }))
  }
}

import { type Wgs84, wgs84 } from '../../src/base/coordinates'
import type { PlaceKind } from '../../src/shared/placeKind'
import { isWithin, type Period } from '../../src/shared/season'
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
  /** While it is closed, and whoever asks is told so. */
  closure?: Period | null
  [fact: string]: unknown
}

const lastSample = 1_000_000

/** Whether people have entered it, and nobody invented anything about it. */
export const isEntered = ({ id }: Pick<Place, 'id'>) => id > lastSample

const tables = `
  CREATE TABLE places (
    id INTEGER PRIMARY KEY AUTOINCREMENT, kind INTEGER NOT NULL, name TEXT NOT NULL,
    lat REAL NOT NULL, lng REAL NOT NULL, address TEXT NOT NULL, about TEXT NOT NULL);
  CREATE INDEX places_of_kind ON places (kind);
  -- The numbers below belong to the sample world, to waters and to tide stations.
  INSERT INTO sqlite_sequence (name, seq) VALUES ('places', ${lastSample});
`

/** Nobody's in particular: they hold also when the account goes of whoever has told of it. */
const decisions = `
  CREATE TABLE place_decisions (
    place_id INTEGER PRIMARY KEY, facts TEXT NOT NULL,
    decided_at INTEGER NOT NULL DEFAULT (unixepoch('subsec') * 1000));
`

/** What people have decided of a place. They know better than the sample world. */
export interface PlaceDecision extends Partial<Omit<Place, 'id'>> {
  /** Why no map shows it any more: it was a mistake, or it has closed for good. */
  gone?: 'removed' | 'closed' | null
  /** While nobody may fish there. A lake, too, can have one. */
  ban?: Period | null
}

/** Whether nobody is to be sent there that day, though it stays on the map. */
export const isShut = ({ about: { closure } }: Place, day: string) => !!closure && isWithin(closure, day)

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
    const before = decision.gone ? (this.find(id) ?? {}) : {}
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

  isGone = (id: number): boolean => !!this.decisionOn(id).gone

  /** Those that have closed for good, as they were. */
  closed(): Place[] {
    return this.decisions("facts ->> 'gone' = 'closed'").map(({ gone, ban, ...place }) => place as Place)
  }

  banAt = (id: number): Period | undefined => this.decisionOn(id).ban ?? undefined

  /** Where nobody may fish for a time. */
  bans(): { id: number; ban: Period }[] {
    return this.decisions("facts ->> 'ban' IS NOT NULL").map(({ id, ban }) => ({ id, ban: ban! }))
  }

  private decisions(condition: string): (PlaceDecision & { id: number })[] {
    const sql = `SELECT place_id AS id, facts FROM place_decisions WHERE ${condition}`
    return this.database
      .all<{ id: number; facts: string }>(sql)
      .map(({ id, facts }) => ({ ...JSON.parse(facts), id }))
  }

  /** The place as people want it; missing where they want none. */
  asDecided(place: Place): Place | undefined {
    const { gone, ban, ...decided } = joined<Place & PlaceDecision>(place, this.decisionOn(place.id))
    return gone ? undefined : decided
  }

  /** Lets hold what has been decided. */
  settle(id: number) {
    const place = this.asDecided({ ...this.find(id), id } as Place)
    // Of a lake only a ban is decided.
    if (place?.kind) this.add(place)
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

import { LRUCache } from 'lru-cache'
import { type Wgs84, wgs84 } from '../../src/base/coordinates'
import { type EditTimes, notAfter, readEditTimes } from '../../src/base/editTimes'
import { jsonText } from '../../src/base/readers'
import { type CatchFields, writeKept } from '../../src/shared/catchFields'
import type { User, Users } from '../account/users'
import type { Database, SqlValue } from '../database'
import type { Places } from '../places/places'
import { protectedSpecies, speciesOfId } from '../world/fish/fish'
import { isBig } from '../world/fish/sizes'
import { wholeWaterId } from '../world/geography/waterAt'
import { type Catch, type CatchAddress, type CatchRow, readCatch, type StoredAbout } from './catch'
import { catchTables } from './catchTables'
import { placeAt } from './placeAt'
import { type Book, firstOfDays, lately, Selection } from './Selection'
import { bySpot, type PlacedCatch } from './spots'

/** What is missing counts as nothing said, but a catch as shared and its place as shown. */
export interface NewCatch extends Partial<CatchFields> {
  userId: number
  speciesId: string
  position: Wgs84
  /** How the angler calls the place. */
  address?: string
  fishTime: number
  photos?: string[]
  /** Now, unless it says otherwise. */
  createdAt?: number
  /** Of the phone's own choice: the same for each time that it sends this catch. */
  draftId?: string
  edits?: EditTimes
}

interface CatchPoint {
  /** Of the newest. */
  id: number
  name: string
  position: Wgs84
  /** The fishing place at which they were made, if it is one that others know. */
  placeId?: number
  count: number
}

const insert = `
  INSERT INTO catches (user_id, created_at, draft_id, species_id, caught_at, weight, is_big, is_shared,
    is_place_hidden, lat, lng, place_id, water_id, city, address, about, edits)
    VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?, ?)`

const update = `
  UPDATE catches SET species_id = ?, caught_at = ?, weight = ?, is_big = ?,
    is_shared = (? AND withheld_for IS NULL), is_place_hidden = ?, lat = ?, lng = ?, place_id = ?, water_id = ?, city = ?, address = ?, about = ?, edits = ? WHERE id = ?`

const readEdits = jsonText(readEditTimes)

/**
 * All catches; every list and number of them comes from here. Everybody but the author reads through views, which
 * leave out catches that are not shared and places that are hidden.
 */
export class Catches implements Book {
  private readonly counted = new LRUCache<string, object>({ max: 1000 })
  private countedAt?: number

  constructor(
    readonly database: Database,
    users: Users,
    private readonly places: Places,
    readonly now: () => number,
  ) {
    database.tables('catches', [catchTables])
    users.whenRemoved(id => this.write('DELETE FROM catches WHERE user_id = ?', id))
  }

  publish(made: NewCatch): number {
    const { userId, createdAt = this.now(), draftId, edits = {} } = made
    const values = this.valuesOf({ ...made, edits: notAfter(this.now(), edits) })
    return Number(this.write(insert, userId, createdAt, draftId, ...values).lastInsertRowid)
  }

  /** Replaces all that its author has told. */
  edit(id: number, made: NewCatch) {
    this.write(update, ...this.valuesOf(made), id)
  }

  editsOf(id: number): EditTimes {
    const row = this.database.get<{ edits: string }>('SELECT edits FROM catches WHERE id = ?', id)
    return readEdits(row?.edits) ?? {}
  }

  idOfDraft({ id }: User, draftId?: string): number | undefined {
    const sql = 'SELECT id FROM catches WHERE user_id = ? AND draft_id = ?'
    return this.database.get<{ id: number }>(sql, id, draftId)?.id
  }

  /** Whether its catch was deleted or withdrawn. */
  isGone = ({ id }: User, draftId?: string): boolean =>
    this.database.has('SELECT 1 FROM gone_catch_drafts WHERE user_id = ? AND draft_id = ?', id, draftId)

  /** Whatever still comes of this draft is late. */
  forgetDraft({ id }: User, draftId: string) {
    this.database.run('INSERT OR IGNORE INTO gone_catch_drafts VALUES (?, ?)', id, draftId)
  }

  private valuesOf(made: NewCatch): SqlValue[] {
    const { speciesId, fishTime, fishWeight, photos = [], edits = {} } = made
    const { isShared = true, showLocation = true, content = '', isReleased = false } = made
    const isPublic = isShared && !speciesOfId(speciesId)?.protection
    const place = placeAt(this.places, made.position, made.address)
    const { position, placeId, waterId, city, province, district, code, text } = place
    const kept = writeKept({ ...made, content, isReleased })
    const address: CatchAddress = { province, district, code, text, ...kept.address }
    const about: StoredAbout = { ...kept.about, pictures: photos, isSharingWished: isShared }
    return [
      ...[speciesId, fishTime, fishWeight, isBig(speciesId, fishWeight), isPublic, !showLocation],
      ...[position.lat, position.lng, placeId, waterId, city],
      ...[address, about, edits].map(each => JSON.stringify(each)),
    ]
  }

  /** As this viewer may see it. */
  find(id = 0, viewer?: User): Catch | undefined {
    const own = 'SELECT * FROM own_catches WHERE id = ? AND userId = ?'
    const row =
      this.database.get<CatchRow>(own, id, viewer?.id) ??
      this.database.get<CatchRow>('SELECT * FROM shared_catches WHERE id = ?', id)
    return row && readCatch(row)
  }

  remove(id: number) {
    this.write('DELETE FROM catches WHERE id = ?', id)
  }

  /** From now on only its author sees it, until `show`. */
  withhold(id: number, reason: string, adminId?: number) {
    const sql = 'UPDATE catches SET is_shared = 0, withheld_for = ?, withheld_by = ? WHERE id = ?'
    this.write(sql, reason, adminId, id)
  }

  /** Takes back that it was withheld: others see it if its author wants them to. False when it wasn't. */
  show(id: number): boolean {
    const sql = `UPDATE catches SET withheld_for = NULL, withheld_by = NULL, is_shared = about ->> 'isSharingWished'
      AND species_id NOT IN (SELECT value FROM json_each(?)) WHERE id = ? AND withheld_for IS NOT NULL`
    return this.write(sql, JSON.stringify(protectedSpecies.map(({ id }) => id)), id).changes > 0
  }

  whyWithheld(id: number): string | undefined {
    const sql = 'SELECT withheld_for AS reason FROM catches WHERE id = ?'
    return this.database.get<{ reason?: string }>(sql, id)?.reason
  }

  /** For the operator, the newest first. */
  withheld(most: number): { id: number; userId: number; reason: string; adminId?: number }[] {
    const sql = `SELECT id, user_id AS userId, withheld_for AS reason, withheld_by AS adminId FROM catches
      WHERE withheld_for IS NOT NULL ORDER BY id DESC LIMIT ?`
    return this.database.all(sql, most)
  }

  /** The last award counts. */
  award(id: number, title: string) {
    this.database.run('INSERT OR REPLACE INTO catch_awards VALUES (?, ?)', id, title)
  }

  awardOf(id: number): string | undefined {
    return this.database.get<{ title: string }>('SELECT title FROM catch_awards WHERE catch_id = ?', id)
      ?.title
  }

  /** What was caught at a water, a spot, a bridge or a fishing ground, as everybody may know it. */
  atWater = (id: number) => new Selection(this, 'placed_catches', 'waterId', wholeWaterId(id))
  atPlace = (id: number) => new Selection(this, 'placed_catches', 'placeId', id)
  /** Shared catches; those with a hidden place come without it. */
  ofSpecies = (id: string) => new Selection(this, 'shared_catches', 'speciesId', id)
  inCity = (city: string) => new Selection(this, 'shared_catches', 'city', city)
  /** All that a user has caught, for himself. */
  ownOf = (user: Pick<User, 'id'>) => new Selection(this, 'own_catches', 'userId', user.id)

  /** The spots where something was caught lately. */
  recentPoints(): CatchPoint[] {
    const start = firstOfDays(this.now(), lately)
    const sql = `SELECT id, lat, lng, placeId, createdAt, address ->> 'text' AS name FROM placed_catches
      WHERE caughtAt >= ? ORDER BY id`
    return this.once(`points ${start}`, () =>
      bySpot(this.database.all<PlacedCatch & { createdAt: number; name: string }>(sql, start)).map(
        catches => {
          const newest = catches.reduce((last, each) => (each.createdAt > last.createdAt ? each : last))
          const { id, name, lat, lng } = newest
          const placeId = catches.find(each => each.placeId !== undefined)?.placeId
          return { id, name, position: wgs84(lat, lng), placeId, count: catches.length }
        },
      ),
    )
  }

  /** Where each species was caught last, as far as everybody may know. */
  lastOfSpecies(): Map<string, Catch> {
    return this.once('last of species', () => {
      const sql = 'SELECT *, max(caughtAt) FROM placed_catches GROUP BY speciesId'
      return new Map(this.database.all<CatchRow>(sql).map(row => [row.speciesId, readCatch(row)]))
    })
  }

  /** How many fish each of these waters gave lately. */
  countAtWaters(ids: readonly number[]): Map<number, number> {
    const rows = this.database.all<{ id: number; count: number }>(
      `SELECT value AS id, (SELECT count(*) FROM placed_catches WHERE waterId = value AND caughtAt >= ?) AS count
        FROM json_each(?)`,
      ...[firstOfDays(this.now(), lately), JSON.stringify(ids.map(wholeWaterId))],
    )
    return new Map(rows.map(({ count }, i) => [ids[i]!, count]))
  }

  /** Shared catches that were published after `from` and up to `to`, oldest first. */
  publishedBetween(from: number, to: number): Catch[] {
    const sql = 'SELECT * FROM shared_catches WHERE createdAt > ? AND createdAt <= ? ORDER BY createdAt'
    return this.database.all<CatchRow>(sql, from, to).map(readCatch)
  }

  once<T extends object>(what: string, count: () => T): T {
    const { writtenByOthers } = this.database
    if (writtenByOthers !== this.countedAt) this.counted.clear()
    this.countedAt = writtenByOthers
    const known = this.counted.get(what) as T | undefined
    if (known) return known
    const result = count()
    this.counted.set(what, result)
    return result
  }

  private write(sql: string, ...values: SqlValue[]) {
    this.counted.clear()
    return this.database.run(sql, ...values)
  }
}

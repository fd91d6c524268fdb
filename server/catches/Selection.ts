import { dayMs, dayOf, midnightOf } from '../../src/base/chinaTime'
import { sliderEnd } from '../../src/shared/formLimits'
import type { Database, SqlValue } from '../database'
import { greatestWeight } from '../world/fish/encyclopedia'
import { fishSpecies } from '../world/fish/fish'
import { type Catch, type CatchRow, readCatch } from './catch'
import { bySpot, type PlacedCatch } from './spots'

/** How many days "lately" reaches back. */
export const lately = 30

export interface SpeciesCount {
  speciesId: string
  total: number
  /** Days of China with a catch, oldest first. */
  days: { day: string; count: number }[]
}

interface AnglerCount {
  userId: number
  catches: number
  /** On which he caught something. */
  days: number
}

/** Figures over all catches of a selection. */
export interface Totals {
  catches: number
  provinces: number
  /** On which something was caught. */
  days: number
  released: number
  /** Kilograms. */
  weight: number
  /** Some were never weighed. */
  isWeightEstimated: boolean
  /** Milliseconds, missing where nothing was caught. */
  first?: number
  last?: number
}

export interface CatchSpot {
  /** Of its first catch. */
  id: number
  latest: Catch
  count: number
  days: number
}

/** The usual weight of a species, which a quick record gives to each, takes no place from a fish that was weighed. */
const weighedFirst = "weight IS NULL OR coalesce(about ->> 'isWeightEstimated', 0), weight DESC"

const orders = {
  newest: 'createdAt DESC',
  praised: 'praiseCount DESC, createdAt DESC',
  heaviest: weighedFirst,
  // For whole diaries, where equal ones must not change places between two pages.
  lastCaught: 'caughtAt DESC, id DESC',
  byWeight: `${weighedFirst}, caughtAt DESC, id DESC`,
}

/** As JSON, by species: who tells of more sees it himself, but leads no list. */
const mostBelieved = JSON.stringify(
  Object.fromEntries(fishSpecies.map(({ id }) => [id, sliderEnd(greatestWeight(id) ?? 0)])),
)

interface Filter {
  speciesId?: string
  /** Leaves these species out. */
  except?: readonly string[]
  /** Only those well above the usual weight of their species. */
  bigOnly?: boolean
  spotId?: number
  /** Of that spot, by which it is found when its first catch is gone. */
  catchIds?: readonly number[]
  /** Caught at this moment or later. */
  since?: number
}

interface ListOptions extends Filter {
  order?: keyof typeof orders
  /** From 1. */
  page?: number
  size?: number
}

export interface Book {
  database: Database
  now: () => number
  /** Keeps the result until a catch changes, as the same few waters are asked about again and again. */
  once<T extends object>(what: string, count: () => T): T
}

/** SQL for the number of a catch's day in China. */
const dayNumber = '(caughtAt + 28800000) / 86400000'

/** When the first of so many days began in China, with today as the last. */
export const firstOfDays = (now: number, days: number) => midnightOf(dayOf(now)) - (days - 1) * dayMs

/** Some catches of the book, such as those of one water: to be listed and counted. */
export class Selection {
  constructor(
    private readonly book: Book,
    /** Which of the catches, and how much of each, whoever asks may know. */
    private readonly view: 'own_catches' | 'shared_catches' | 'placed_catches',
    private readonly by: 'userId' | 'speciesId' | 'placeId' | 'waterId' | 'city',
    private readonly id: number | string,
  ) {}

  list({ order = 'newest', page = 1, size = 10, ...filter }: ListOptions = {}): Catch[] {
    const { condition, values } = this.conditionOf({ ...filter, order })
    return this.rows<CatchRow>(
      '*',
      `${condition} ORDER BY ${orders[order]} LIMIT ? OFFSET ?`,
      ...[...values, size, (page - 1) * size],
    ).map(readCatch)
  }

  totals(filter: Filter = {}): Totals {
    const { condition, values } = this.conditionOf(filter)
    return this.rows<Totals>(
      `count(*) AS catches, count(DISTINCT address ->> 'province') AS provinces,
        count(DISTINCT ${dayNumber}) AS days, total(about ->> 'isReleased') AS released, round(total(weight), 2) AS weight,
        total(weight IS NOT NULL AND about ->> 'isWeightEstimated') > 0 AS isWeightEstimated,
        min(caughtAt) AS first, max(caughtAt) AS last`,
      condition,
      ...values,
    )[0]!
  }

  /** Where all of them were made, the last visited first. */
  spots(): CatchSpot[] {
    return this.bySpot()
      .map(catches => {
        const [latest] = catches.toSorted((a, b) => b.caughtAt - a.caughtAt)
        const days = new Set(catches.map(({ caughtAt }) => dayOf(caughtAt))).size
        return { id: catches[0]!.id, count: catches.length, days, latest: this.one(latest!.id) }
      })
      .sort((a, b) => b.latest.fishTime - a.latest.fishTime)
  }

  countSpots = (): number => this.bySpot().length

  private bySpot = () =>
    this.once('spots', undefined, () =>
      bySpot(this.rows<PlacedCatch & { caughtAt: number }>('id, lat, lng, placeId, caughtAt', 'ORDER BY id')),
    )

  private one = (id: number): Catch => readCatch(this.rows<CatchRow>('*', 'AND id = ?', id)[0]!)

  /** Of the last so many days, with today as the last of them; of all time without a number. */
  count(days?: number): number {
    return this.rows<{ n: number }>('count(*) AS n', 'AND caughtAt >= ?', this.start(days))[0]!.n
  }

  /** Most caught first. */
  perSpecies = (days?: number): SpeciesCount[] => this.once('species', days, () => this.countSpecies(days))

  /** Who was there, how many fish and on how many days; most fish first. */
  anglers = (days?: number): AnglerCount[] =>
    this.once('anglers', days, () =>
      this.rows<AnglerCount>(
        `userId, count(*) AS catches, count(DISTINCT ${dayNumber}) AS days`,
        'AND caughtAt >= ? GROUP BY userId ORDER BY catches DESC, userId',
        this.start(days),
      ),
    )

  private countSpecies(days?: number): SpeciesCount[] {
    const rows = this.rows<{ speciesId: string; day: number; n: number }>(
      `speciesId, ${dayNumber} AS day, count(*) AS n`,
      'AND caughtAt >= ? GROUP BY speciesId, day ORDER BY day',
      this.start(days),
    )
    const species = new Map<string, SpeciesCount>()
    for (const { speciesId, day, n } of rows) {
      const counted = species.get(speciesId) ?? { speciesId, total: 0, days: [] }
      counted.total += n
      counted.days.push({ day: new Date(day * dayMs).toISOString().slice(0, 10), count: n })
      species.set(speciesId, counted)
    }
    return [...species.values()].sort((a, b) => b.total - a.total)
  }

  private once<T extends object>(what: string, days: number | undefined, count: () => T): T {
    return this.book.once([what, this.view, this.by, this.id, this.start(days)].join(), count)
  }

  private start = (days?: number) => (days === undefined ? 0 : firstOfDays(this.book.now(), days))

  /** Of one day of China, oldest first. */
  onDay(day: string): Catch[] {
    const start = midnightOf(day)
    const condition = 'AND caughtAt BETWEEN ? AND ? ORDER BY caughtAt'
    return this.rows<CatchRow>('*', condition, start, start + dayMs - 1).map(readCatch)
  }

  private rows<Row>(columns: string, rest: string, ...values: SqlValue[]): Row[] {
    const sql = `SELECT ${columns} FROM ${this.view} WHERE ${this.by} = ? ${rest}`
    return this.book.database.all<Row>(sql, this.id, ...values)
  }

  /** By the number of its first catch or, when that has been deleted since, by others of its catches. */
  private atSpot(spotId: number, catchIds: readonly number[] = []): PlacedCatch[] | undefined {
    const spots = this.bySpot()
    const hasOne = (catches: PlacedCatch[]) => catches.some(({ id }) => catchIds.includes(id))
    return spots.find(([first]) => first!.id === spotId) ?? spots.find(hasOne)
  }

  private conditionOf({ speciesId, except, bigOnly, spotId, catchIds, since, order }: ListOptions) {
    const atSpot = spotId === undefined ? undefined : this.atSpot(spotId, catchIds)
    const ids = atSpot?.map(({ id }) => id) ?? []
    const wanted: [condition: string, value: SqlValue][] = [
      ['AND speciesId = ?', speciesId],
      ['AND speciesId NOT IN (SELECT value FROM json_each(?))', except && JSON.stringify(except)],
      ['AND isBig = ?', bigOnly || undefined],
      ['AND id IN (SELECT value FROM json_each(?))', spotId === undefined ? undefined : JSON.stringify(ids)],
      ['AND caughtAt >= ?', since],
      [
        'AND weight <= (SELECT value FROM json_each(?) WHERE key = speciesId)',
        order === 'heaviest' ? mostBelieved : undefined,
      ],
    ]
    const given = wanted.filter(([, value]) => value !== undefined)
    return { condition: given.map(([sql]) => sql).join(' '), values: given.map(([, value]) => value) }
  }
}

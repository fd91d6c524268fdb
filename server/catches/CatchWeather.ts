import { dayOf } from '../../src/base/chinaTime'
import type { Database } from '../database'
import type { Nature } from '../weather/nature'
import type { Catch } from './catch'
import { conditionsOf, weatherPlaceOf } from './conditions'

type Conditions = NonNullable<ReturnType<typeof conditionsOf>> & { source: string }

const table = `
  CREATE TABLE catch_weather (
    catch_id INTEGER NOT NULL REFERENCES catches ON DELETE CASCADE, subject TEXT NOT NULL, told TEXT NOT NULL,
    PRIMARY KEY (catch_id, subject)) WITHOUT ROWID;
`

/** What the weather was when the fish bit. A service outside forgets that after months, so it is kept. */
export class CatchWeather {
  constructor(
    private readonly database: Database,
    private readonly nature: Nature,
  ) {
    database.tables('catch weather', [table])
  }

  /** Behind the publication of a catch, so that it is there whenever somebody first looks. */
  keep(caught: Catch) {
    this.of(caught).catch(error => console.error('The weather of a catch is not kept:', error.message))
  }

  async of(caught: Catch): Promise<Conditions | null> {
    const place = weatherPlaceOf(caught)
    if (!place) return null
    // Others may not learn from it where the catch was made, and its author may change what it is about.
    const subject = [caught.speciesId, caught.fishTime, place.lat, place.lng].join()
    const kept = this.database.get<{ told: string }>(
      'SELECT told FROM catch_weather WHERE catch_id = ? AND subject = ?',
      caught.id,
      subject,
    )
    if (kept) return JSON.parse(kept.told)
    const sky = await this.nature.sky(place, dayOf(caught.fishTime))
    const conditions = sky && conditionsOf(caught, sky)
    const { sourceName, isMadeUp } = this.nature
    // Of fresh water no service measures either.
    const source = isMadeUp ? sourceName : `${sourceName}，淡水水温和水氧为推算`
    const told = conditions ? { ...conditions, source } : null
    if (told && !isMadeUp) {
      // Meanwhile it may have been deleted.
      const sql = 'INSERT OR REPLACE INTO catch_weather SELECT id, ?, ? FROM catches WHERE id = ?'
      this.database.runIfPossible(sql, subject, JSON.stringify(told), caught.id)
    }
    return told
  }
}

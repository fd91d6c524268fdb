import { dayOf } from '../../src/base/chinaTime'
import { convertCoordinates, type Position, type Wgs84 } from '../../src/base/coordinates'
import type { Places } from '../places/places'
import { type Foretold, Sky } from '../world/sky/Sky'
import { groundAt, type LevelAt } from './ground'

/** For answers that are about nothing else. */
export const noWeather = '暂时没有天气数据，请稍后再试'

/** Who knows what nature does: the sample world, or a service outside. */
export interface NatureSource {
  /** What stands beside its figures. */
  name: string
  isMadeUp: boolean
  /** Of a day and around it; nothing when the source doesn't answer. */
  airAt(place: Wgs84, day: string): Promise<Foretold | undefined>
  levelAt: LevelAt
}

/**
 * The one way from the routes to weather and water levels. Tides, the sun and where fishing is forbidden are formulas and
 * files, and need none.
 */
export class Nature {
  /** What answers name as their source. */
  readonly sourceName: string
  readonly isMadeUp: boolean

  constructor(
    private readonly source: NatureSource,
    private readonly places: Places,
    private readonly now: () => number,
  ) {
    this.sourceName = source.name
    this.isMadeUp = source.isMadeUp
  }

  /**
   * The weather of a day of China and around it, today's unless another is named; nothing when nobody knows it. A route
   * asks for all its places at the same time.
   * @param airOf whose air counts, where that isn't the place itself
   */
  async sky(place: Position, day = dayOf(this.now()), airOf = place): Promise<Sky | undefined> {
    const { source, places } = this
    const at = convertCoordinates(place, 'wgs84')
    const air = await source.airAt(convertCoordinates(airOf, 'wgs84'), day)
    return air && new Sky(at, air, groundAt(places, source.levelAt, at, day, this.now()))
  }

  /** Metres at a gauge as it was read at these times; missing where nobody has. */
  async levels(gauge: string, times: readonly number[]): Promise<(number | undefined)[]> {
    return times.map(time => this.source.levelAt(gauge, time))
  }
}

import { dayOf } from '../../src/base/chinaTime'
import { convertCoordinates, type Position, type Wgs84 } from '../../src/base/coordinates'
import type { Places } from '../places/places'
import { nearestSea } from '../world/geography/openSea'
import { waterAt } from '../world/geography/waterAt'
import { type Foretold, Sky } from '../world/sky/Sky'
import { type LevelAt, type RiverNearby, riverNear, settingAt } from './ground'

/** For answers that are about nothing else. */
export const noWeather = '暂时没有天气数据，请稍后再试'

/** Who knows what nature does: the sample world, or a service outside. */
export interface NatureSource {
  /** What stands beside its figures. */
  name: string
  isMadeUp: boolean
  /**
   * Of a day and around it; nothing when the source doesn't answer.
   * @param sea whose waves come there; missing inland
   */
  airAt(place: Wgs84, day: string, sea?: Wgs84): Promise<Foretold | undefined>
  levelAt: LevelAt
}

interface AskedSky {
  /** Whose air counts, where that isn't the place itself. */
  airOf?: Position
  /** Its people go to the sea, also from beside a lake. */
  isTown?: boolean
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
   */
  async sky(
    place: Position,
    day = dayOf(this.now()),
    { airOf = place, isTown = false }: AskedSky = {},
  ): Promise<Sky | undefined> {
    const { source, places } = this
    const [at, port] = [convertCoordinates(place, 'wgs84'), convertCoordinates(airOf, 'wgs84')]
    // The sea has no part in a lake beside it.
    const sea = isTown || !waterAt(port) ? nearestSea(port) : undefined
    const air = await source.airAt(port, day, sea)
    return air && new Sky(at, air, settingAt(places, source.levelAt, at, day, this.now()))
  }

  /** To which somebody may go who is away from any water. */
  riverNear(place: Position): RiverNearby | undefined {
    return riverNear(this.places, this.source.levelAt, convertCoordinates(place, 'wgs84'), this.now())
  }

  /** Metres at a gauge as it was read at these times; missing where nobody has. */
  async levels(gauge: string, times: readonly number[]): Promise<(number | undefined)[]> {
    return times.map(time => this.source.levelAt(gauge, time))
  }
}

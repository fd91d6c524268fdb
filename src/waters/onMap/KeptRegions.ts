import { type Box, boxContains, convertBox, type Position } from '../../base/coordinates'
import { listOf, number, oneOf, orElse, type Reader, type RecordOf, record, text } from '../../base/readers'
import { lastAnswers, ownedBy } from '../../common/loading/KeptQuestion'
import type { MapRegion } from '../../map/mapReports'
import { fetchData } from '../../net/answer'
import type { ApiResult } from '../../net/errors'
import { logWarning } from '../../platform/log'
import { session } from '../../store/session'

/** How many regions are kept. */
const most = 300

const system = oneOf('gcj02')
const box = record({ west: number, south: number, east: number, north: number, system })
/** Stands for all places where there is only one type. */
const onlyType = [0]
const region = { cell: text, box, zoom: number, types: orElse(listOf(number), onlyType) }
type Region = RecordOf<typeof region>
const readRegions = listOf(record(region))

/** A region, and the types of places that the user wants to see there, where there are several. */
export interface AskedRegion extends MapRegion {
  types?: readonly number[]
}

interface Kind<T> {
  read: Reader<T[]>
  keyOf: (place: T) => string
  /** Missing for one that the server only names. */
  positionOf: (place: T) => Position | undefined
  typeOf?: (place: T) => number
}

interface Answer<T> extends Pick<Region, 'box' | 'types' | 'zoom'> {
  places: T[]
}

export interface KnownPlaces<T> {
  places: T[]
  /** Whether they are all that lie in the region. */
  areAll: boolean
}

/**
 * What the server has lately told about regions of the map, for a map without a network. Each answer lies in a row of
 * its own, as every move of the map brings one.
 */
export class KeptRegions<T> {
  /** One change after the other, so that none writes over another's. */
  private last: Promise<unknown> = Promise.resolve()

  constructor(
    private readonly name: string,
    private readonly kind: Kind<T>,
  ) {}

  /** @param failed says what did not work */
  async ask(region: AskedRegion, call: Promise<ApiResult>, failed: string): Promise<T[]> {
    // It belongs to the account that asked, also when another signs in before the answer is there.
    const owner = ownedBy(session.userId)
    const places = await fetchData(call, this.kind.read, failed)
    const { data } = await call
    this.last = this.last
      .then(() => this.keep(owner, region, data))
      .catch(error => logWarning('保存地图上的地点失败', error))
    return places
  }

  private async keep(owner: string, region: AskedRegion, answer: unknown) {
    const { zoom, types = onlyType } = region
    const cell = cellOf(region)
    const others = (await this.regionsOf(owner)).filter(each => each.cell !== cell)
    await lastAnswers.set(this.rowOf(owner, cell), answer)
    const regions = [{ cell, box: convertBox(region.box, 'gcj02'), zoom, types }, ...others]
    await lastAnswers.set(this.rowOf(owner), regions.slice(0, most))
    for (const gone of regions.slice(most)) await lastAnswers.remove(this.rowOf(owner, gone.cell))
  }

  /** Missing when nothing is known of the region. */
  readonly known = async (asked: AskedRegion): Promise<KnownPlaces<T> | undefined> => {
    const owner = ownedBy(session.userId)
    await this.last
    const { types: wanted = onlyType } = asked
    const answers: Answer<T>[] = []
    let unseen = spotsIn(asked.box).flatMap(spot => wanted.map(type => ({ spot, type })))
    for (const { cell, box, zoom, types } of detailedFirst(await this.regionsOf(owner), asked.zoom)) {
      const rest = unseen.filter(({ spot, type }) => !(types.includes(type) && boxContains(box, spot)))
      if (rest.length === unseen.length) continue
      const places = this.kind.read(await lastAnswers.get(this.rowOf(owner, cell)))
      if (!places) continue
      answers.push({ box, zoom, types, places })
      unseen = rest
    }
    if (answers.length === 0) return undefined
    return { places: this.join(answers), areAll: unseen.length === 0 }
  }

  /** What a later answer about the same ground no longer had is gone, unless it was asked for from farther away. */
  private join(answers: Answer<T>[]): T[] {
    const { keyOf, positionOf, typeOf = () => onlyType[0]! } = this.kind
    const joined = new Map<string, T>()
    for (const [index, { places, zoom }] of answers.entries()) {
      const isGone = (place: T) => {
        const position = positionOf(place)
        const isTold = ({ box, types, zoom: nearness }: Answer<T>) =>
          nearness > zoom - aboutSame &&
          position &&
          types.includes(typeOf(place)) &&
          boxContains(box, position)
        return answers.slice(0, index).some(isTold)
      }
      for (const place of places)
        if (!joined.has(keyOf(place)) && !isGone(place)) joined.set(keyOf(place), place)
    }
    return [...joined.values()]
  }

  private regionsOf = async (owner: string) => readRegions(await lastAnswers.get(this.rowOf(owner))) ?? []

  /** Of a region's answer, or of the list of regions. */
  private rowOf = (owner: string, cell?: string) => (cell ? `${this.name} ${cell}` : this.name) + owner
}

/** By so little a map that comes back to a place may differ in its zoom. */
const aboutSame = 0.1

/** From farther away the server has told fewer places, and from much farther hardly any. */
const detailedFirst = (regions: Region[], zoom: number) =>
  [aboutSame, 1, 2].flatMap((farther, step, steps) =>
    regions.filter(region => {
      const away = zoom - region.zoom
      return away < farther && away >= (steps[step - 1] ?? Number.NEGATIVE_INFINITY)
    }),
  )

/** Views of about the same ground share a cell; two in neighbouring cells leave nothing out between them. */
function cellOf({ box, zoom, types = onlyType }: AskedRegion): string {
  const level = Math.round(zoom)
  /** Degrees; a third of what 512 pixels show. */
  const side = 360 / 2 ** level / 3
  const { west, south, east, north } = convertBox(box, 'gcj02')
  const cell = [level, (west + east) / 2 / side, (south + north) / 2 / side].map(Math.floor)
  return [...cell, ...types].join()
}

/** Spots all over a region, but for its rim: a start at the same place shows a little other ground. */
function spotsIn({ west, south, east, north, system }: Box): Position[] {
  const parts = [0.1, 0.3, 0.5, 0.7, 0.9]
  const width = (east - west + 360) % 360
  return parts.flatMap(across =>
    parts.map(up => ({ lng: west + across * width, lat: south + up * (north - south), system })),
  )
}

import type { Wgs84 } from '../../../src/common/coordinates'
import { distanceToSegment } from '../../../src/common/lines'
import { extentOf, isInside } from './isInside'
import { type Lake, lakes, type River, riverAreas, rivers } from './waters'

type Line = [lng: number, lat: number][]

interface Shore {
  water: Lake | River
  line: Line
  /** A lake and a wide river have an inside; of other rivers only the middle is known. */
  isRing: boolean
}

/** Degrees of latitude in a metre. */
const METRE = 1 / 111_000
const REACH = 500 * METRE

/** Some rivers come in several pieces under one name: the first stands for all. */
const firstOfName = new Map<string, River>()
for (const river of rivers) if (!firstOfName.has(river.name)) firstOfName.set(river.name, river)

let shores: Shore[] | undefined
const allShores = (): Shore[] => [
  ...lakes.filter(({ name }) => name).map(water => ({ water, line: water.rings[0]!, isRing: true })),
  ...riverAreas.flatMap(({ name, rings }) => {
    const river = name && firstOfName.get(name)
    return river ? [{ water: river, line: rings[0]!, isRing: true }] : []
  }),
  ...rivers
    .filter(({ name }) => name)
    .map(({ name, line }) => ({ water: firstOfName.get(name)!, line, isRing: false })),
]

/** The water with a name that a place belongs to: it lies on it, or at most half a kilometre from its shore. */
export function waterAt({ lat, lng }: Wgs84): Lake | River | undefined {
  shores ??= allShores()
  const shrink = Math.cos((lat * Math.PI) / 180)
  const flat = ([x, y]: [number, number]): [number, number] => [(x - lng) * shrink, y - lat]
  let nearest: Lake | River | undefined
  let distance = REACH
  for (const { water, line, isRing } of shores) {
    const { west, south, east, north } = extentOf(line)
    if (lng < west - 2 * REACH || lng > east + 2 * REACH || lat < south - REACH || lat > north + REACH)
      continue
    if (isRing && isInside(line, lng, lat)) return water
    for (let i = 1; i < line.length; i++) {
      const away = distanceToSegment([0, 0], flat(line[i - 1]!), flat(line[i]!))
      if (away < distance) [nearest, distance] = [water, away]
    }
  }
  return nearest
}

/** The id under which a water's catches are counted, whichever of its pieces was tapped. */
export function wholeWaterId(id: number): number {
  const piece = rivers.find(river => river.id === id)
  return piece?.name ? firstOfName.get(piece.name)!.id : id
}

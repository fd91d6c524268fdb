import type { Wgs84 } from '../../../src/base/coordinates'
import { closestOn, isInside, metresToLine } from './outlines'
import { isOnWideWater, type Lake, lakes, type River, riverAreas, rivers } from './waters'

type Line = [lng: number, lat: number][]

interface Shore {
  water: Lake | River
  line: Line
  /** A lake and a wide river have an inside; of other rivers only the middle is known. */
  isRing: boolean
}

/** Metres. */
const near = 500

const riversById = new Map(rivers.map(river => [river.id, river]))
const wholeRiver = ({ wholeId }: River) => riversById.get(wholeId)!

let shores: Shore[] | undefined
const allShores = (): Shore[] => [
  ...lakes.filter(({ name }) => name).map(water => ({ water, line: water.rings[0]!, isRing: true })),
  ...riverAreas.flatMap(({ name, rings }) => {
    const river = rivers.find(river => name && river.name === name)
    return river ? [{ water: wholeRiver(river), line: rings[0]!, isRing: true }] : []
  }),
  ...rivers
    .filter(({ name }) => name)
    .map(river => ({ water: wholeRiver(river), line: river.line, isRing: false })),
]

/** The water with a name that a place belongs to: it lies on it, or at most half a kilometre from its shore. */
export function waterAt(at: Wgs84): Lake | River | undefined {
  shores ??= allShores()
  let nearest: Lake | River | undefined
  let distance = near
  for (const { water, line, isRing } of shores) {
    if (isRing && isInside(line, at.lng, at.lat)) return water
    const away = metresToLine(at, line, near)
    if (away < distance) [nearest, distance] = [water, away]
  }
  return nearest
}

/** Metres by which a river may lie beside its line. */
const astray = 1500

/** The river that whoever has caught something nearby means, where only its line is known. */
export function riverBeside(at: Wgs84): River | undefined {
  const known = rivers
    .filter(({ name }) => name)
    .map(river => ({ river, metres: metresToLine(at, river.line, astray) }))
    .filter(({ river, metres }) => metres < astray && !hasBanks(river, at))
  const [nearest] = known.sort((a, b) => a.metres - b.metres)
  return nearest && wholeRiver(nearest.river)
}

/** Where the banks are known, too, they tell how far away it is. */
function hasBanks({ line }: River, at: Wgs84): boolean {
  const { lat, lng } = closestOn([line], at)
  return isOnWideWater(lng, lat)
}

/** The id under which a water's catches are counted, whichever of its pieces was tapped. */
export const wholeWaterId = (id: number): number => riversById.get(id)?.wholeId ?? id

import { clamp } from '../../../src/base/numbers'
import { districts } from '../../world/geography/districts'
import { landmarks } from '../../world/geography/landmarks'
import { step } from '../../world/smooth'
import { type Point, type TileFrame, toPlane } from '../frame'
import { landShare } from '../ground/surroundings'
import { layered } from '../noise'

/** A built-up place: dense in the middle, thinning out towards `radius` units. */
interface Town extends Point {
  radius: number
}

const landmarkSizes: Record<string, number> = { city: 3600, district: 4700, town: 1100, station: 700 }

/** Prefectures grow larger than counties, and the seats of provinces larger still. */
function districtSize(code: string, name: string): number {
  const capital = code.slice(2, 4) === '01' ? 1.7 : 1
  if (name.endsWith('区')) return 4200 * capital
  return name.endsWith('市') ? 3600 : 2200
}

/** Parts of 厦门 and its neighbours that have grown since the data were made: longitude, latitude, radius. */
const newQuarters: [lng: number, lat: number, radius: number][] = [
  [118.176, 24.476, 2600],
  [118.18, 24.515, 2400],
  [118.108, 24.515, 2400],
  [118.15, 24.495, 2600],
  [117.975, 24.528, 2600],
  [118.062, 24.612, 2600],
  [117.925, 24.518, 2200],
  [118.128, 24.69, 2400],
  [118.27, 24.655, 2200],
  [118.03, 24.35, 1500],
  [117.99, 24.457, 1500],
]

const towns: Town[] = [
  ...newQuarters.map(([lng, lat, radius]) => ({ ...toPlane(lng, lat), radius })),
  ...districts.map(({ code, name, position }) => ({
    ...toPlane(position.lng, position.lat),
    radius: districtSize(code, name),
  })),
  ...landmarks.flatMap(({ kind, position }) => {
    const radius = landmarkSizes[kind]
    return radius ? [{ ...toPlane(position.lng, position.lat), radius }] : []
  }),
]

/** Towns that reach into a tile. */
const townsOn = (frame: TileFrame) => towns.filter(town => frame.touches(town, town.radius * 2 + 400))

/** How likely a point of a tile is to be built on: fields below a half, town above. */
export function townsOver(frame: TileFrame): (x: number, y: number) => number {
  const near = townsOn(frame)
  const layers = clamp(Math.round(Math.log2(6000 * frame.scale)) - 1, 1, 6)
  const since = frame.yearsAgo * 0.03
  return (x, y) => {
    const spread = layered(x / 4200, y / 4200, layers, 0.66) * 2.2
    const villages = step(0.16, 0.5, layered(x / 1700, y / 1700, 2)) * 0.75
    return (
      builtUp(near, x, y) * (1.1 + spread * 0.6) -
      since +
      spread * 0.25 +
      villages * step(0.1, 0.5, landShare(x, y))
    )
  }
}

/** How built-up a point is: 1 in a town's middle, more where towns have grown together. */
function builtUp(near: Town[], x: number, y: number): number {
  let sum = 0
  for (const town of near) {
    const dx = (x - town.x) / town.radius
    const dy = (y - town.y) / town.radius
    const square = dx * dx + dy * dy
    if (square < 4) sum += Math.exp(-square * 1.6)
  }
  return sum
}

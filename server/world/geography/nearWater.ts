import type { Wgs84 } from '../../../src/base/coordinates'
import { allCoasts, inPieces, isOnSea, type Line } from './land'
import { covers, metresToLine } from './outlines'
import { lakes, riverAreas, rivers } from './waters'

let shores: Line[] | undefined

/** Coasts of the sea and of islands, lakes and rivers. */
const allShores = (): Line[] => [
  ...allCoasts(),
  ...[...lakes.flatMap(({ rings }) => rings), ...rivers.map(({ line }) => line)].flatMap(inPieces),
]

/** Metres. */
const near = 500

/** Whether a place lies on water, or close to some shore, of the sea or inland. */
export function isNearWater(at: Wgs84): boolean {
  shores ??= allShores()
  return isOnWater(at) || shores.some(line => metresToLine(at, line, near, 0.1) < near)
}

const isOnWater = (at: Wgs84) =>
  [...lakes, ...riverAreas].some(({ rings }) => covers(rings, at)) || isOnSea(at)

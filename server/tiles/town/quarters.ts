import { type Point, toPlane } from '../frame'
import { chance, noise } from '../noise'

/** Where the narrow streets of a hundred years ago have stayed: longitude, latitude and metres around. */
const OLD_TOWNS = [
  [118.0772, 24.4562, 950],
  [118.0635, 24.4475, 900],
  [118.119, 24.4295, 420],
  [118.0975, 24.5722, 700],
  [118.1445, 24.7345, 700],
].map(([lng, lat, radius]) => ({ ...toPlane(lng!, lat!), radius: radius! }))

function isOldTown(x: number, y: number): boolean {
  for (const town of OLD_TOWNS) {
    if (Math.abs(x - town.x) < town.radius && Math.hypot(x - town.x, y - town.y) < town.radius) return true
  }
  return false
}

export type Quarter = 'park' | 'halls' | 'houses' | 'towers' | 'slabs'

/** What the lot, 0..1, that fell to a block makes of it where it lies. */
export function quarterAt({ x, y }: Point, density: number, lot: number): Quarter {
  if (isPark(lot)) return 'park'
  if (isOldTown(x, y)) return 'houses'
  if (density < 1.7 && noise(x / 2100 + 9, y / 2100) > 0.3) return 'halls'
  if (density < 0.95 + lot * 0.3) return 'houses'
  return lot > 0.62 ? 'towers' : 'slabs'
}

export const lotOf = (column: number, row: number) => chance(column, row, 31)

export const isPark = (lot: number) => lot < 0.07

import { type Point, toPlane } from '../frame'
import { chance, noise } from '../noise'

/** Longitude, latitude and metres around. */
type Circle = [lng: number, lat: number, radius: number]
const circles = (rows: Circle[]) => rows.map(([lng, lat, radius]) => ({ ...toPlane(lng, lat), radius }))

/** Where the narrow streets of a hundred years ago have stayed. */
const oldTowns = circles([
  [118.0772, 24.4562, 950],
  [118.0635, 24.4475, 900],
  [118.119, 24.4295, 420],
  [118.0975, 24.5722, 700],
  [118.1445, 24.7345, 700],
])

/** Where containers wait for their ships. */
const ports = circles([
  [118.0742, 24.4942, 620],
  [117.9905, 24.4562, 900],
  [118.028, 24.4602, 500],
  [118.2032, 24.5632, 500],
])

function isWithin(places: typeof ports, x: number, y: number): boolean {
  for (const place of places) {
    if (Math.abs(x - place.x) < place.radius && Math.hypot(x - place.x, y - place.y) < place.radius)
      return true
  }
  return false
}

export type Quarter = 'park' | 'port' | 'halls' | 'houses' | 'towers' | 'slabs'

/** The kind of quarter at a place. `lot` is the block's own random number, 0..1. */
export function quarterAt({ x, y }: Point, density: number, lot: number): Quarter {
  if (isWithin(ports, x, y)) return 'port'
  if (lot < 0.07) return 'park'
  if (isWithin(oldTowns, x, y)) return 'houses'
  if (density < 1.7 && noise(x / 2100 + 9, y / 2100) > 0.3) return 'halls'
  if (density < 0.95 + lot * 0.3) return 'houses'
  return lot > 0.62 ? 'towers' : 'slabs'
}

export const lotOf = (column: number, row: number) => chance(column, row, 31)

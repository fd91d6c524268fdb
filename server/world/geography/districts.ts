import { type Wgs84, wgs84 } from '../../../src/base/coordinates'
import { haversineMeters } from '../../../src/shared/distance'
import table from './data/districts.json'

export interface District {
  /** Six digits; the first two name the province, the first four the prefecture. */
  code: string
  name: string
  city: string
  province: string
  position: Wgs84
}

export const districts: District[] = table.districts.map(([code, name, city, province, lng, lat]) => ({
  code: String(code),
  name: String(name),
  city: String(city),
  province: String(province),
  position: wgs84(Number(lat), Number(lng)),
}))

/** Of things with a WGS-84 position the one closest to another, with its distance in metres. */
export function nearest<T extends { position: Wgs84 }>(
  items: readonly T[],
  to: Wgs84,
): { item: T; metres: number } | undefined {
  const widthOfDegree = Math.cos((to.lat * Math.PI) / 180)
  let best: T | undefined
  let bestSquare = Number.POSITIVE_INFINITY
  for (const item of items) {
    const east = (item.position.lng - to.lng) * widthOfDegree
    const north = item.position.lat - to.lat
    const square = east * east + north * north
    if (square < bestSquare) {
      best = item
      bestSquare = square
    }
  }
  return best && { item: best, metres: haversineMeters(best.position, to) }
}

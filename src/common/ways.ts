import { type Wgs84, wgs84 } from '../base/coordinates'
import { haversineMeters } from './distance'

/** From the first corner to the last. */
export const wayLengthMeters = (corners: readonly Wgs84[]): number =>
  corners.reduce(
    (sum, corner, index) => (index > 0 ? sum + haversineMeters(corners[index - 1]!, corner) : 0),
    0,
  )

/** Every so many metres of the way; what is left at its end is shorter than a step. */
export function placesAlong(corners: readonly Wgs84[], step: number): Wgs84[] {
  const places: Wgs84[] = []
  let ahead = 0
  for (const [index, from] of corners.slice(0, -1).entries()) {
    const to = corners[index + 1]!
    const length = haversineMeters(from, to)
    for (; ahead < length; ahead += step) {
      const part = ahead / length
      places.push(wgs84(from.lat + (to.lat - from.lat) * part, from.lng + (to.lng - from.lng) * part))
    }
    ahead -= length
  }
  return places
}

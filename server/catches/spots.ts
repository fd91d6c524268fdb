import { wgs84 } from '../../src/base/coordinates'
import { haversineMeters } from '../../src/shared/distance'

/** Metres from a spot's first catch within which others belong to it. */
const reach = 100

/** Degrees of latitude that are surely more. */
const tooFar = 0.001

export interface PlacedCatch {
  id: number
  lat: number
  lng: number
  /** Of the spot, bridge or fishing ground at which it was made. */
  placeId?: number
}

/**
 * Catches, the first published first, by their spots. Only the first one of a spot draws others to it: joined from
 * neighbour to neighbour, a whole quay would be one spot.
 */
export function bySpot<T extends PlacedCatch>(catches: readonly T[]): T[][] {
  const spots: T[][] = []
  for (const caught of catches) {
    const known = spots.find(([first]) => isAtSpot(first!, caught))
    if (known) known.push(caught)
    else spots.push([caught])
  }
  return spots
}

const isAtSpot = (first: PlacedCatch, caught: PlacedCatch) =>
  (first.placeId !== undefined && first.placeId === caught.placeId) ||
  (Math.abs(first.lat - caught.lat) < tooFar &&
    haversineMeters(positionOf(first), positionOf(caught)) <= reach)

const positionOf = ({ lat, lng }: PlacedCatch) => wgs84(lat, lng)

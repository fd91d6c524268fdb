import type { LocationFix } from '../../location/locationFix'
import { positionOf, type TrackPoint } from '../../objects/tracks/trackPoint'
import { haversineMeters } from '../../shared/distance'

/** A measured position that may become a point of the track. */
export type TrackSample = Pick<
  TrackPoint,
  'lat' | 'lon' | 'sampledAt' | 'accuracyMeters' | 'speedMps' | 'altitude' | 'heading'
>

export const sampleFrom = (
  { wgs84: { lat, lng }, accuracy = 999, speed, altitude, heading }: LocationFix,
  sampledAt: number,
): TrackSample => ({
  lat,
  lon: lng,
  sampledAt,
  accuracyMeters: accuracy,
  speedMps: speed,
  altitude,
  heading,
})

/** Milliseconds from which the phone has been silent. */
export const silence = 12_000
/** Metres a second, which the user may have gone meanwhile. */
export const unseenSpeed = 55

export const metresBetween = (a: Place, b: Place) => haversineMeters(positionOf(a), positionOf(b))
type Place = Pick<TrackPoint, 'lat' | 'lon'>

/*
 * Measures distances in metres and spaces points along a way. The quick measure treats the earth
 * as a sphere, and the length of a way and the places along it build on it. The exact measure
 * refines a longitude difference on the ellipsoid until it settles, then turns the arc found into
 * metres. Both measures bring their two positions into one coordinate system first.
 */
import { convertCoordinates, type Position, type Wgs84, wgs84 } from '../base/coordinates'

export const radians = (degrees: number) => (degrees * Math.PI) / 180

/**
 * One degree on this sphere is 6371000 * π / 180, about 111,195 m, which agrees with the constant
 * below.
 */
const earthRadius = 6371000
/** Of latitude. */
export const metresPerDegree = 111_195

/** Metres along a great circle. */
export function haversineMeters(a: Position, b: Position): number {
  // Without this, the offset between two coordinate systems would count as distance.
  const to = convertCoordinates(b, a.system)
  const latA = radians(a.lat)
  const latB = radians(to.lat)
  const h =
    Math.sin((latB - latA) / 2) ** 2 +
    Math.cos(latA) * Math.cos(latB) * Math.sin(radians(to.lng - a.lng) / 2) ** 2
  return 2 * Math.atan2(Math.sqrt(h), Math.sqrt(1 - h)) * earthRadius
}

/** From the first corner to the last. */
export const wayLengthMeters = (corners: readonly Wgs84[]): number =>
  corners.reduce(
    (sum, corner, index) => (index > 0 ? sum + haversineMeters(corners[index - 1]!, corner) : 0),
    0,
  )

/** Every so many metres of the way; what is left at its end is shorter than a step. */
export function placesAlong(corners: readonly Wgs84[], step: number): Wgs84[] {
  const places: Wgs84[] = []
  // Metres from the start of the current segment to the next place; the rest carries over a
  // corner. With a step of 30 and segments of 50 and 45, places fall at 0 and 30, then at 10 and
  // 40 of the second segment. The step must be positive, or the inner loop would not end.
  let ahead = 0
  for (const [index, from] of corners.slice(0, -1).entries()) {
    const to = corners[index + 1]!
    const length = haversineMeters(from, to)
    // A segment of length 0 never enters this loop, so the division by `length` is never by zero.
    for (; ahead < length; ahead += step) {
      const part = ahead / length
      places.push(wgs84(from.lat + (to.lat - from.lat) * part, from.lng + (to.lng - from.lng) * part))
    }
    ahead -= length
  }
  return places
}

const majorAxis = 6378137
const flattening = 1 / 298.257223563
const minorAxis = 6356752.314245

/**
 * Whole metres on the WGS-84 ellipsoid, by Vincenty's inverse formula. For nearly antipodal points, where
 * that does not settle, the great circle serves.
 */
export function ellipsoidDistanceMeters(a: Position, b: Position): number {
  const from = convertCoordinates(a, 'wgs84')
  const to = convertCoordinates(b, 'wgs84')
  const difference = radians(to.lng - from.lng)
  // Latitudes reduced to the auxiliary sphere on which the formula works.
  const u1 = Math.atan((1 - flattening) * Math.tan(radians(from.lat)))
  const u2 = Math.atan((1 - flattening) * Math.tan(radians(to.lat)))
  // The longitude difference on that sphere; the true one is the first guess.
  let lambda = difference
  for (let round = 0; round < 200; round++) {
    const arc = arcBetween(u1, u2, lambda)
    // Both points coincide.
    if (arc.sinSigma === 0) return 0
    const next = difference + longitudeCorrection(arc)
    // 1e-12 radians is under a hundredth of a millimetre on the ground.
    if (Math.abs(next - lambda) <= 1e-12) return Math.round(arcLength(arc))
    lambda = next
  }
  return Math.round(haversineMeters(from, to))
}

type Arc = ReturnType<typeof arcBetween>

function arcBetween(u1: number, u2: number, lambda: number) {
  const sinSigma = Math.hypot(
    Math.cos(u2) * Math.sin(lambda),
    Math.cos(u1) * Math.sin(u2) - Math.sin(u1) * Math.cos(u2) * Math.cos(lambda),
  )
  const cosSigma = Math.sin(u1) * Math.sin(u2) + Math.cos(u1) * Math.cos(u2) * Math.cos(lambda)
  const sinAlpha = sinSigma === 0 ? 0 : (Math.cos(u1) * Math.cos(u2) * Math.sin(lambda)) / sinSigma
  const cosSqAlpha = 1 - sinAlpha ** 2
  // On the equator there is no middle latitude to take.
  const cos2SigmaM = cosSqAlpha === 0 ? 0 : cosSigma - (2 * Math.sin(u1) * Math.sin(u2)) / cosSqAlpha
  return { sinSigma, cosSigma, sigma: Math.atan2(sinSigma, cosSigma), sinAlpha, cosSqAlpha, cos2SigmaM }
}

/**
 * How much wider the difference on the sphere is than the true one. On a shared meridian
 * `sinAlpha` is 0, so the correction is 0 and the loop settles at once.
 */
function longitudeCorrection({ sinSigma, cosSigma, sigma, sinAlpha, cosSqAlpha, cos2SigmaM }: Arc): number {
  const c = (flattening / 16) * cosSqAlpha * (4 + flattening * (4 - 3 * cosSqAlpha))
  const bend = sigma + c * sinSigma * (cos2SigmaM + c * cosSigma * (2 * cos2SigmaM ** 2 - 1))
  return (1 - c) * flattening * sinAlpha * bend
}

/**
 * Along the equator `cosSqAlpha` is 0, so `a` is 1, `b` is 0 and the result is simply `minorAxis *
 * sigma`.
 */
function arcLength({ sinSigma, cosSigma, sigma, cosSqAlpha, cos2SigmaM }: Arc): number {
  const uSq = (cosSqAlpha * (majorAxis ** 2 - minorAxis ** 2)) / minorAxis ** 2
  const a = 1 + (uSq / 16384) * (4096 + uSq * (-768 + uSq * (320 - 175 * uSq)))
  const b = (uSq / 1024) * (256 + uSq * (-128 + uSq * (74 - 47 * uSq)))
  const inner =
    cosSigma * (2 * cos2SigmaM ** 2 - 1) -
    (b / 6) * cos2SigmaM * (4 * sinSigma ** 2 - 3) * (4 * cos2SigmaM ** 2 - 3)
  return minorAxis * a * (sigma - b * sinSigma * (cos2SigmaM + (b / 4) * inner))
}

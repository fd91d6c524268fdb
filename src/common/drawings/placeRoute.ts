export interface LatLng {
  lat: number
  lng: number
}

/** Degrees. A route that hardly moves is not blown up to the whole picture. */
const leastSpan = 0.00008

/** Fits a route into a picture, with room for its ends. */
export function placeRoute(points: readonly LatLng[], width: number, height: number) {
  const placeLng = placer(points.map(point => point.lng))
  const placeLat = placer(points.map(point => point.lat))
  return points.map(({ lat, lng }) => ({
    x: width * (0.08 + 0.84 * placeLng(lng)),
    y: height * (0.8 - 0.62 * placeLat(lat)),
  }))
}

/** Gives how far a value lies between the least and the greatest, from 0 to 1. */
function placer(values: number[]) {
  const least = values.reduce((a, b) => Math.min(a, b), Number.POSITIVE_INFINITY)
  const greatest = values.reduce((a, b) => Math.max(a, b), Number.NEGATIVE_INFINITY)
  const span = Math.max(greatest - least, leastSpan)
  return (value: number) => (value - least) / span
}

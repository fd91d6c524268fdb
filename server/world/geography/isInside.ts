/** Whether a closed line runs round a point: it then crosses the way to the east an odd number of times. */
export function isInside(ring: readonly [lng: number, lat: number][], lng: number, lat: number): boolean {
  let inside = false
  for (let i = 1; i < ring.length; i++) {
    const [[x1, y1], [x2, y2]] = [ring[i - 1]!, ring[i]!]
    if (y1 > lat !== y2 > lat && lng < x1 + ((lat - y1) / (y2 - y1)) * (x2 - x1)) inside = !inside
  }
  return inside
}

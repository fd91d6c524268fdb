type Line = readonly [lng: number, lat: number][]

interface Extent {
  west: number
  south: number
  east: number
  north: number
}

const extents = new WeakMap<Line, Extent>()

/** How far a line reaches, measured once. */
export function extentOf(line: Line): Extent {
  const known = extents.get(line)
  if (known) return known
  const lngs = line.map(([lng]) => lng)
  const lats = line.map(([, lat]) => lat)
  const extent = {
    ...{ west: Math.min(...lngs), east: Math.max(...lngs) },
    ...{ south: Math.min(...lats), north: Math.max(...lats) },
  }
  extents.set(line, extent)
  return extent
}

/** Whether a closed line runs round a point: it then crosses the way to the east an odd number of times. */
export function isInside(ring: Line, lng: number, lat: number): boolean {
  const { west, south, east, north } = extentOf(ring)
  if (lng < west || lng > east || lat < south || lat > north) return false
  let inside = false
  for (let i = 1; i < ring.length; i++) {
    const [[x1, y1], [x2, y2]] = [ring[i - 1]!, ring[i]!]
    if (y1 > lat !== y2 > lat && lng < x1 + ((lat - y1) / (y2 - y1)) * (x2 - x1)) inside = !inside
  }
  return inside
}

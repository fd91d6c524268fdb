import type { Position as Pair } from 'geojson'
import { wgs84 } from '../../common/coordinates'
import { haversineMeters } from '../../common/distance'
import type { TrackPoint } from '../trackPoint'

type Shown = Pick<TrackPoint, 'lat' | 'lon' | 'sampledAt' | 'speedMps' | 'isKeyPoint'>

/** What the map shows of a track, as longitude and latitude: its start and every valid point. */
export const trackLine = (points: readonly TrackPoint[]): Pair[] =>
  smoothTrackJumps(points.filter(point => point.qualityFlag === 'valid' || point.isKeyPoint)).map(
    ({ lat, lon }) => [lon, lat],
  )

/** Who hardly moves does not jump: such points are drawn as far off as their speed explains. */
export function smoothTrackJumps(points: readonly Shown[]): Shown[] {
  const drawn: Shown[] = []
  for (const point of points) {
    const last = drawn.at(-1)
    drawn.push(last ? pulledIn(point, last) : point)
  }
  return drawn
}

function pulledIn(point: Shown, last: Shown): Shown {
  const seconds = (point.sampledAt - last.sampledAt) / 1000
  const speed = Math.max(0, point.speedMps ?? 0)
  if (point.isKeyPoint || seconds <= 0 || seconds > 20 || speed > 1.5) return point
  const distance = haversineMeters(wgs84(last.lat, last.lon), wgs84(point.lat, point.lon))
  const allowed = Math.max(15, speed * seconds * 2.5 + 8)
  if (distance <= allowed) return point
  const part = allowed / distance
  return {
    ...point,
    lat: last.lat + (point.lat - last.lat) * part,
    lon: last.lon + (point.lon - last.lon) * part,
  }
}

/** From these zoom levels on, in degrees: how far the drawn line may leave the track, and the most corners. */
const detail = [
  { zoom: 17, tolerance: 3e-6, most: 1800 },
  { zoom: 15, tolerance: 5e-6, most: 1300 },
  { zoom: 13, tolerance: 9e-6, most: 900 },
  { zoom: 11, tolerance: 1.6e-5, most: 600 },
  { zoom: 0, tolerance: 2.8e-5, most: 380 },
] as const
export type Detail = (typeof detail)[number]

export const detailAt = (zoom: number): Detail => detail.find(level => zoom >= level.zoom) ?? detail[4]

/** A long line keeps only the corners that can be seen. */
export function simplifyTrack(line: readonly Pair[], { tolerance, most }: Detail): readonly Pair[] {
  if (line.length <= Math.min(320, most)) return line
  let kept = line
  // Coarser by degrees: corners dropped by their number alone would come and go as the line grows.
  for (let allowed = tolerance; kept.length > most; allowed *= 1.6) kept = withoutFlatCorners(line, allowed)
  return kept
}

/** Douglas and Peucker's way. */
function withoutFlatCorners(line: readonly Pair[], tolerance: number): Pair[] {
  const kept = new Uint8Array(line.length)
  kept[0] = kept[line.length - 1] = 1
  const spans: [number, number][] = [[0, line.length - 1]]
  for (let span = spans.pop(); span; span = spans.pop()) {
    const [start, end] = span
    let farthest = start
    let most = tolerance
    for (let index = start + 1; index < end; index++) {
      const distance = distanceToSegment(line[index]!, line[start]!, line[end]!)
      if (distance <= most) continue
      most = distance
      farthest = index
    }
    if (farthest === start) continue
    kept[farthest] = 1
    spans.push([start, farthest], [farthest, end])
  }
  return line.filter((_, index) => kept[index])
}

function distanceToSegment([x = 0, y = 0]: Pair, [ax = 0, ay = 0]: Pair, [bx = 0, by = 0]: Pair): number {
  const dx = bx - ax
  const dy = by - ay
  const length = dx * dx + dy * dy
  const along = length === 0 ? 0 : Math.min(1, Math.max(0, ((x - ax) * dx + (y - ay) * dy) / length))
  return Math.hypot(x - ax - along * dx, y - ay - along * dy)
}

/** Rounds the corners by Catmull-Rom curves, which lead through every point. */
export function smoothLine(line: readonly Pair[]): readonly Pair[] {
  const count = line.length
  if (count <= 2) return line
  const steps = count > 1600 ? 1 : count > 260 ? 2 : count > 120 ? 3 : 4
  if (steps === 1) return line
  const smooth: Pair[] = [line[0]!]
  for (let index = 0; index < count - 1; index++) {
    const [from, to] = [line[index]!, line[index + 1]!]
    const before = line[index - 1] ?? from
    const after = line[index + 2] ?? to
    for (let step = 1; step <= steps; step++)
      smooth.push(
        [0, 1].map(axis => curve(before[axis]!, from[axis]!, to[axis]!, after[axis]!, step / steps)),
      )
  }
  return smooth
}

const curve = (before: number, from: number, to: number, after: number, t: number) =>
  0.5 *
  (2 * from +
    (to - before) * t +
    (2 * before - 5 * from + 4 * to - after) * t * t +
    (3 * from - before - 3 * to + after) * t * t * t)

/** How many points count as settled. The rest is drawn anew with each of them, so it stays short. */
export function settledLength(count: number, former: number): number {
  const next = Math.max(0, count - 20)
  return count <= 21 ? 0 : next < former || next - former >= 10 ? next : former
}

import type { Position as Pair } from 'geojson'
import { wgs84 } from '../../base/coordinates'
import { haversineMeters } from '../../common/distance'
import { simplifyLine } from '../../common/lines'
import type { TrackPoint } from '../trackPoint'

type Shown = Pick<TrackPoint, 'lat' | 'lon' | 'sampledAt' | 'speedMps' | 'isKeyPoint'>

/** What the map shows of a track, as longitude and latitude: its start and every valid point. */
export class TrackLine {
  private drawn: readonly TrackPoint[] = []
  private last?: Shown
  private line: readonly Pair[] = []

  /** Costs as little after a day as in the beginning: only points that have been added are looked at. */
  through(points: readonly TrackPoint[]): readonly Pair[] {
    const known = this.drawn.length
    const goesOn = known > 0 && points[0] === this.drawn[0] && points[known - 1] === this.drawn.at(-1)
    if (!goesOn) this.last = undefined
    const added: Pair[] = []
    for (const point of points.slice(goesOn ? known : 0)) {
      if (point.qualityFlag !== 'valid' && !point.isKeyPoint) continue
      this.last = this.last ? pulledIn(point, this.last) : point
      added.push([this.last.lon, this.last.lat])
    }
    this.drawn = points
    if (!goesOn || added.length > 0) this.line = goesOn ? [...this.line, ...added] : added
    return this.line
  }
}

/** Who hardly moves does not jump: such points are drawn only as far off as their speed explains. */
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

const mostCorners = 6000

/** A long line keeps only the corners that can be seen from near by. */
export function simplifyTrack(line: readonly Pair[]): readonly Pair[] {
  if (line.length <= 320) return line
  // In degrees. Coarser until it fits: corners dropped by their number alone would come and go as the line grows.
  let tolerance = 3e-6
  let kept = simplifyLine(line, tolerance)
  while (kept.length > mostCorners) {
    tolerance *= 1.6
    kept = simplifyLine(kept, tolerance)
  }
  return kept
}

/** Rounds the corners by Catmull-Rom curves, which lead through every point. */
export function smoothLine(line: readonly Pair[]): readonly Pair[] {
  const count = line.length
  if (count <= 2) return line
  const steps = count > 260 ? 2 : count > 120 ? 3 : 4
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

/**
 * How many points count as settled. The rest is drawn anew with each of them, so it stays short; but the longer
 * the settled part, the more it costs to draw that again.
 */
export function settledLength(count: number, former: number): number {
  const next = Math.max(0, count - 20)
  const step = Math.max(10, count / 50)
  return count <= 21 ? 0 : next < former || next - former >= step ? next : former
}

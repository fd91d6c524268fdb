import type { Position as Pair } from 'geojson'
import { piecesOf } from '../../objects/tracks/trackPieces'
import { isOnWay, type TrackPoint } from '../../objects/tracks/trackPoint'
import { simplifyLine } from '../../shared/lines'

export type Line = readonly Pair[]

/**
 * What the map shows of a track, as longitudes and latitudes: a line through the points of its way, and a new one after
 * each pause.
 */
export class TrackLine {
  private lines: readonly Line[] = []
  private known = 0
  private last?: TrackPoint

  /** Looks only at points that have been added, so that a long track costs no more than a short one. */
  through(points: readonly TrackPoint[]): readonly Line[] {
    // The last point of the way may have proved wrong since.
    const goesOn = this.last !== undefined && points.lastIndexOf(this.last) >= 0
    const added = points.slice(goesOn ? this.known : 0).filter(isOnWay)
    this.known = points.length
    if (goesOn && added.length === 0) return this.lines
    const lines = goesOn ? [...this.lines] : []
    for (const piece of piecesOf(added, ({ isKeyPoint }) => isKeyPoint)) {
      const before = piece[0]!.isKeyPoint ? [] : (lines.pop() ?? [])
      lines.push([...before, ...piece.map(({ lon, lat }): Pair => [lon, lat])])
    }
    this.last = added.at(-1)
    this.lines = lines
    return lines
  }
}

const mostCorners = 6000

/** A long line keeps only the corners that can be seen from near by. */
export function simplifyTrack(line: Line): Line {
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
export function smoothLine(line: Line): Line {
  const count = line.length
  if (count <= 2) return line
  const steps = count > 260 ? 2 : count > 120 ? 3 : 4
  const smooth: Pair[] = [line[0]!]
  for (let index = 0; index < count - 1; index++) {
    const [from, to] = [line[index]!, line[index + 1]!]
    const reach = 3 * Math.hypot(to[0]! - from[0]!, to[1]! - from[1]!)
    const before = within(reach, from, line[index - 1])
    const after = within(reach, to, line[index + 2])
    for (let step = 1; step <= steps; step++)
      smooth.push(
        [0, 1].map(axis => curve(before[axis]!, from[axis]!, to[axis]!, after[axis]!, step / steps)),
      )
  }
  return smooth
}

/**
 * The neighbour of a curve's end, though no farther away than this. Else the few metres after a long silence of the phone
 * become a hook that leads a hundred metres past where the user was.
 */
function within(reach: number, end: Pair, neighbour = end): Pair {
  const [x, y] = [neighbour[0]! - end[0]!, neighbour[1]! - end[1]!]
  const part = reach / Math.hypot(x, y)
  return part < 1 ? [end[0]! + x * part, end[1]! + y * part] : neighbour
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

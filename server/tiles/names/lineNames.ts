import { rivers } from '../../world/geography/waters'
import { type Point, toPlane, world } from '../frame'
import { ways } from '../roads/ways'
import type { Room } from './Room'

/** One letter of a name that follows a road or river. */
export interface LineLetter {
  text: string
  size: number
  colour: string
  angle: number
  /** In the app's pixels of the whole world. */
  x: number
  y: number
}

interface Named {
  name: string
  points: Point[]
  from: number
  size: number
  colour: string
  /** For users the app writes these itself. */
  byApp: boolean
}

const named: Named[] = [
  // Only these few are looked at closer: the others' lines are not worked out yet.
  ...ways
    .filter(way => way.name)
    .map(({ name = '', points, rank, kind }) => ({
      name,
      points,
      from: kind === 'road' ? 11 + rank : 12,
      size: 10.5,
      colour: '#5b5f66',
      byApp: kind === 'bridge',
    })),
  ...rivers.flatMap(({ name, line, rank }) =>
    name
      ? [
          {
            name,
            points: line.map(([lng, lat]) => toPlane(lng, lat)),
            from: 5 + rank,
            size: 11,
            colour: '#3f7fb5',
            byApp: true,
          },
        ]
      : [],
  ),
]

/** Pixels between two times of the same name, up to the zoom from which on no more are added. */
const repeatGap = 420
const fullest = 13

export function lettersAlongWays(zoom: number, room: Room, withoutApps: boolean): LineLetter[] {
  const perUnit = (256 * 2 ** zoom) / world
  return named
    .filter(({ from, byApp }) => zoom >= from && !(withoutApps && byApp))
    .flatMap(way => {
      const line = way.points.map(({ x, y }) => ({ x: x * perUnit, y: y * perUnit }))
      const along = lengths(line)
      const length = along.at(-1)!
      const needed = way.name.length * (way.size + 2.5)
      const times = Math.max(1, Math.floor(length / repeatGap / 2 ** Math.max(0, zoom - fullest)))
      if (length < needed * 1.2) return []
      return Array.from({ length: times }, (_, i) => (length * (i + 0.5)) / times).flatMap(middle => {
        const letters = spread(way, line, along, middle, needed)
        const boxes = letters.map(({ x, y, size }): [number, number, number, number] => [
          x - size * 0.6,
          y - size * 0.6,
          x + size * 0.6,
          y + size * 0.6,
        ])
        return isCalm(letters) && room.claim(boxes) ? letters : []
      })
    })
}

/** The letters along the line round its `middle`, to be read from left to right or downwards. */
function spread(
  { name, size, colour }: Named,
  line: Point[],
  along: number[],
  middle: number,
  needed: number,
): LineLetter[] {
  const first = pointAt(line, along, middle - needed / 2)
  const last = pointAt(line, along, middle + needed / 2)
  const steep = Math.abs(last.y - first.y) > Math.abs(last.x - first.x) * 1.3
  const backwards = steep ? last.y < first.y : last.x < first.x
  return [...name].map((text, i) => {
    const share = (i + 0.5) / name.length - 0.5
    const at = middle + needed * (backwards ? -share : share)
    const [a, b] = [pointAt(line, along, at - size / 2), pointAt(line, along, at + size / 2)]
    const turn = Math.atan2(b.y - a.y, b.x - a.x)
    const angle = steep ? 0 : backwards ? turn - Math.sign(turn) * Math.PI : turn
    return { text, size, colour, angle, ...pointAt(line, along, at) }
  })
}

/** Names that would have to bend sharply are left out. */
const isCalm = (letters: LineLetter[]) =>
  letters.every(({ angle }, i) => i === 0 || Math.abs(angle - letters[i - 1]!.angle) < 0.5)

function lengths(line: Point[]): number[] {
  let sum = 0
  return line.map((point, i) => {
    const before = line[i - 1]
    if (before) sum += Math.hypot(point.x - before.x, point.y - before.y)
    return sum
  })
}

function pointAt(line: Point[], along: number[], distance: number): Point {
  let [low, high] = [1, along.length - 1]
  while (low < high) {
    const middle = (low + high) >> 1
    if (along[middle]! < distance) low = middle + 1
    else high = middle
  }
  const [before, next] = [line[low - 1]!, line[low]!]
  const t = (distance - along[low - 1]!) / (along[low]! - along[low - 1]! || 1)
  return { x: before.x + (next.x - before.x) * t, y: before.y + (next.y - before.y) * t }
}

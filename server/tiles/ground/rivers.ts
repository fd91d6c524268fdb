import { Path2D, type SKRSContext2D } from '@napi-rs/canvas'
import { isOnWideWater, type River, rivers } from '../../world/geography/waters'
import { type Point, type TileFrame, toDegrees, toPlane, zoomOf } from '../frame'
import { noise } from '../noise'
import type { Ring } from './rings'

/** Metres from bank to bank, at the source of the data's line and at its mouth. */
type Widths = [first: number, last: number]

const WIDTHS: Record<string, Widths> = {
  长江: [450, 1700],
  黄河: [120, 500],
  西江: [500, 1000],
  珠江: [350, 500],
  汉江: [80, 330],
  湘江: [150, 900],
  沅江: [150, 600],
  赣江: [200, 900],
  闽江: [250, 700],
  钱塘江: [450, 1300],
  黄浦江: [200, 480],
  嘉陵江: [150, 350],
  北江: [150, 700],
  东江: [120, 450],
  淮河: [100, 500],
  郁江: [200, 450],
  鸭绿江: [120, 700],
  韩江: [200, 600],
  瓯江: [70, 700],
  京杭大运河: [90, 90],
}
const USUAL: Widths[] = [
  [0, 0],
  [200, 500],
  [70, 280],
  [45, 130],
  [35, 70],
  [25, 40],
]

/** Nameless pieces go on as wide as the river that they belong to ends. */
const WIDTHS_AT_ENDS = new Map(
  rivers.flatMap(({ name, line }) => (WIDTHS[name] ? [[String(line.at(-1)), WIDTHS[name][1]]] : [])),
)

/** Units between two points of a bank: near enough for the shores' own fine shape to fill in the rest. */
const STEP = 290
/** Points of a river that are drawn as one piece. */
const PIECE = 40

/** The two banks of every river as closed rings, all running the same way round. */
export const riverBanks = (): Ring[] =>
  rivers.flatMap(({ name, rank, line }) => {
    const [usual, last] = WIDTHS[name] ?? USUAL[rank]!
    const first = Math.max(usual, WIDTHS_AT_ENDS.get(String(line[0])) ?? 0)
    const course = smooth(withoutSpurs(line).map(([lng, lat]) => toPlane(lng, lat)))
    const left: Point[] = []
    const right: Point[] = []
    course.forEach((at, i) => {
      const [before, after] = [course[Math.max(0, i - 1)]!, course[Math.min(course.length - 1, i + 1)]!]
      const length = Math.hypot(after.x - before.x, after.y - before.y) || 1
      const half = (first + (Math.max(first, last) - first) * (i / course.length)) / 2
      const [dx, dy] = [(after.y - before.y) / length, (before.x - after.x) / length]
      const bank = (side: number) => {
        const away = side * half * (1 + 0.35 * noise(at.x / 1900 + side * 9, at.y / 1900))
        return { x: at.x + dx * away, y: at.y + dy * away }
      }
      left.push(bank(1))
      right.push(bank(-1))
    })
    const rings: Ring[] = []
    for (let start = 0; start < course.length - 1; start += PIECE) {
      const end = start + PIECE + 1
      // Where the data know both banks, theirs hold, with the islands in between.
      if (isKnown(course[start]!) && isKnown(course[Math.min(end, course.length) - 1]!)) continue
      rings.push(
        [...left.slice(start, end), ...right.slice(start, end).reverse()].flatMap(({ x, y }) => [x, y]),
      )
    }
    return rings
  })

function isKnown(point: Point): boolean {
  const { lng, lat } = toDegrees(point)
  return isOnWideWater(lng, lat)
}

/** The data here and there run a step aside and back again. */
function withoutSpurs(line: River['line']): River['line'] {
  const out: River['line'] = []
  for (const point of line) {
    if (String(out.at(-2)) === String(point)) out.pop()
    else out.push(point)
  }
  return out
}

/** Bends instead of corners: a curve through the points, cut into short steps. */
function smooth(line: Point[]): Point[] {
  const out: Point[] = [line[0]!]
  for (let i = 1; i < line.length; i++) {
    const [b, c] = [line[i - 1]!, line[i]!]
    const [a, d] = [line[i - 2] ?? b, line[i + 1] ?? c]
    const steps = Math.ceil(Math.hypot(c.x - b.x, c.y - b.y) / STEP)
    for (let step = 1; step <= steps; step++) {
      const t = step / steps
      out.push({ x: through(a.x, b.x, c.x, d.x, t), y: through(a.y, b.y, c.y, d.y, t) })
    }
  }
  return out
}

/** Catmull and Rom's curve from b to c. */
const through = (a: number, b: number, c: number, d: number, t: number) =>
  b + 0.5 * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)))

const LINES = rivers.map(({ rank, line }) => ({ rank, points: line.map(([lng, lat]) => toPlane(lng, lat)) }))

/** So thin that a river's banks are wider as soon as one comes near. */
export function drawRiverLines(pen: SKRSContext2D, frame: TileFrame) {
  const zoom = zoomOf(frame)
  pen.strokeStyle = pen.fillStyle
  pen.lineJoin = 'round'
  pen.lineCap = 'round'
  for (const { rank, points } of LINES) {
    if (zoom < 3 + rank || !points.some(point => frame.touches(point, 4000))) continue
    const path = new Path2D()
    frame.trace(path, points)
    pen.lineWidth = 1 + 3 / rank
    pen.stroke(path)
  }
}

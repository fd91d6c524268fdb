import { clamp } from '../../../src/base/numbers'
import { noise } from '../../tiles/noise'
import { isOnWideWater, type River, rivers } from './waters'

type Position = [lng: number, lat: number]

/** Metres from bank to bank, at the beginning of the data's line and at its end. */
type Widths = [first: number, last: number]

const widths: Record<string, Widths> = {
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
  松花江: [300, 1200],
  黑龙江: [400, 1500],
  嫩江: [100, 500],
  金沙江: [100, 350],
  雅鲁藏布江: [100, 600],
  澜沧江: [60, 200],
  怒江: [60, 160],
  乌苏里江: [60, 450],
}
/** By rank. */
const usualWidths: Widths[] = [
  [0, 0],
  [200, 500],
  [70, 280],
  [45, 130],
  [35, 70],
  [25, 40],
]

/** Degrees within which a river's next piece begins; a lake may lie between them. */
const gap = 0.5

/** What lies above another piece of the same river is as narrow as that begins. */
function widthsOf(river: River): Widths {
  const [first, last] = widths[river.name] ?? usualWidths[river.rank]!
  const [lng, lat] = river.line.at(-1)!
  const goesOn = rivers.some(other => {
    const [x, y] = other.line[0]!
    return other !== river && other.wholeId === river.wholeId && Math.hypot(x - lng, y - lat) < gap
  })
  return goesOn ? [first, first] : [first, last]
}

/** Nameless pieces go on as wide as the river that they belong to ends. */
const widthsAtEnds = new Map(
  rivers.flatMap(river => (widths[river.name] ? [[String(river.line.at(-1)), widthsOf(river)[1]]] : [])),
)

const metre = 1 / 111_000
/**
 * Metres between two points of a bank. The map roughens what lies between them by a part of that, which must stay small
 * beside the river.
 */
const stepOf = (width: number) => clamp(1.5 * width, 60, 290)

/**
 * A river as areas that join end to end, each of at most so many steps. Where the data know the true banks of a
 * wide river or lake, theirs hold, with the islands in between.
 */
export function riverBanks(river: River, steps: number): Position[][] {
  const { line } = river
  const [usual, last] = widthsOf(river)
  const first = Math.max(usual, widthsAtEnds.get(String(line[0])) ?? 0)
  const course = smooth(withoutSpurs(line), stepOf(first))
  const left: Position[] = []
  const right: Position[] = []
  course.forEach((at, i) => {
    const [before, after] = [course[Math.max(0, i - 1)]!, course[Math.min(course.length - 1, i + 1)]!]
    const shrink = Math.cos((at[1] * Math.PI) / 180)
    const [east, north] = [(after[0] - before[0]) * shrink, after[1] - before[1]]
    const length = Math.hypot(east, north) || 1
    const half = (first + (Math.max(first, last) - first) * (i / course.length)) / 2
    const bank = (side: number): Position => {
      const away = side * half * metre * (1 + 0.35 * noise(at[0] * 60 + side * 9, at[1] * 60))
      return [at[0] + ((north / length) * away) / shrink, at[1] - (east / length) * away]
    }
    left.push(bank(1))
    right.push(bank(-1))
  })
  return narrows(course).flatMap(([from, to]) => {
    const areas: Position[][] = []
    for (let start = from; start < to; start += steps) {
      const end = Math.min(to, start + steps) + 1
      areas.push([...left.slice(start, end), ...right.slice(start, end).reverse(), left[start]!])
    }
    return areas
  })
}

/** Steps from one look at the course to the next. */
const lookEvery = 4

/** First and last step of each part outside wide waters; both ends reach into them, so that no gap stays. */
function narrows(course: Position[]): [number, number][] {
  const parts: [number, number][] = []
  const last = course.length - 1
  let from: number | undefined
  for (let i = 0; i <= last; i += lookEvery) {
    const isWide = isOnWideWater(...course[i]!)
    if (!isWide) from ??= Math.max(0, i - 2 * lookEvery)
    else if (from !== undefined) {
      parts.push([from, Math.min(last, i + 3 * lookEvery)])
      from = undefined
    }
  }
  return from === undefined ? parts : [...parts, [from, last]]
}

/** The data here and there run a step aside and back again. */
function withoutSpurs(line: Position[]): Position[] {
  const out: Position[] = []
  for (const point of line) {
    if (String(out.at(-2)) === String(point)) out.pop()
    else out.push(point)
  }
  return out
}

/** Bends instead of corners: a curve through the points, cut into short steps. */
function smooth(line: Position[], step: number): Position[] {
  const out: Position[] = [line[0]!]
  for (let i = 1; i < line.length; i++) {
    const [b, c] = [line[i - 1]!, line[i]!]
    const [a, d] = [line[i - 2] ?? b, line[i + 1] ?? c]
    const steps = Math.ceil(Math.hypot(c[0] - b[0], c[1] - b[1]) / metre / step)
    for (let made = 1; made <= steps; made++) {
      const t = made / steps
      out.push([through(a[0], b[0], c[0], d[0], t), through(a[1], b[1], c[1], d[1], t)])
    }
  }
  return out
}

/** Catmull and Rom's curve from b to c. */
const through = (a: number, b: number, c: number, d: number, t: number) =>
  b + 0.5 * t * (c - a + t * (2 * a - 5 * b + 4 * c - d + t * (3 * (b - c) + d - a)))

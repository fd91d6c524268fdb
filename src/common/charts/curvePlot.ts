import { type HourWindow, isInWindow } from '../hourWindow'
import { clamp } from '../numbers'

export interface HourPoint {
  /** Hours since the day began. */
  hour: number
  /** A point without a value is left out of the line, but can be picked. */
  value?: number
}

export interface XY {
  x: number
  y: number
}

export interface Plot {
  left: number
  top: number
  right: number
  bottom: number
}

/** In design units. Right of the plot stand the values, below it the hours. */
export const axisWidth = 34
export const axisHeight = 24

export function plotOf(width: number, height: number): Plot {
  return { left: 0, top: 8, right: width - axisWidth, bottom: height - axisHeight }
}

/** The smallest of 1, 2, 2.5, 5 and 10 times a power of ten that is not below the wish. */
function niceStep(wish: number): number {
  const power = 10 ** Math.floor(Math.log10(wish))
  return power * ([1, 2, 2.5, 5].find(step => wish / power <= step + 1e-9) ?? 10)
}

/** @param margin room above and below the values, as a share of their range */
export function axisRange(values: number[], margin: number): [low: number, high: number] {
  const [min, max] = [Math.min(...values), Math.max(...values)]
  if (max - min < 1e-6) return [min - 1, max + 1]
  const room = (max - min) * margin
  const step = niceStep((max - min + 2 * room) / 3)
  return [Math.floor((min - room) / step) * step, Math.ceil((max + room) / step) * step]
}

/** Four values in even steps, the highest first. */
export function axisTicks([low, high]: [number, number]): number[] {
  return [0, 1, 2, 3].map(i => high - ((high - low) / 3) * i)
}

/** A curve through all points from left to right, without corners, also where a point is missing. */
export function smoothPath(points: XY[]): string {
  const first = points[0]
  if (!first) return ''
  const at = (i: number) => points[clamp(i, 0, points.length - 1)]!
  const slope = (i: number) => (at(i + 1).y - at(i - 1).y) / (at(i + 1).x - at(i - 1).x || 1)
  const bends = points.slice(1).map((to, i) => {
    const from = at(i)
    const third = (to.x - from.x) / 3
    const leaving = { x: from.x + third, y: from.y + slope(i) * third }
    const arriving = { x: to.x - third, y: to.y - slope(i + 1) * third }
    return `C${pair(leaving)} ${pair(arriving)} ${pair(to)}`
  })
  return `M${pair(first)}${bends.join('')}`
}

const pair = ({ x, y }: XY) => `${x.toFixed(2)},${y.toFixed(2)}`

/** Where neighbouring points lie in a window: first and last index of each run. A lone point spans nothing. */
export function windowSpans(points: HourPoint[], windows: HourWindow[]): [from: number, to: number][] {
  const spans: [number, number][] = []
  points.forEach(({ hour }, i) => {
    if (!windows.some(window => isInWindow(Math.floor(hour) % 24, window))) return
    const last = spans.at(-1)
    if (last?.[1] === i - 1) last[1] = i
    else spans.push([i, i])
  })
  return spans.filter(([from, to]) => to > from)
}

/** Of the point nearest to an hour; the later of two that are equally near. */
function nearestPoint(points: HourPoint[], hour: number): number {
  let best = 0
  points.forEach((point, i) => {
    if (Math.abs(point.hour - hour) <= Math.abs(points[best]!.hour - hour)) best = i
  })
  return best
}

/** Turns hours and values into places of the plot, and back. */
export class CurveScale {
  private readonly from: number
  private readonly to: number
  readonly range: [low: number, high: number]

  constructor(
    readonly plot: Plot,
    readonly points: HourPoint[],
    margin: number,
    [least, most]: [least: number, most: number] = [Number.NEGATIVE_INFINITY, Number.POSITIVE_INFINITY],
  ) {
    this.from = points[0]?.hour ?? 0
    this.to = points.at(-1)?.hour ?? 24
    const values = points.flatMap(({ value }) => (value === undefined ? [] : [value]))
    const [low, high] = axisRange(values.length > 0 ? values : [0], margin)
    this.range = [Math.max(low, least), Math.min(high, most)]
  }

  x(hour: number): number {
    const { left, right } = this.plot
    const share = this.to > this.from ? (hour - this.from) / (this.to - this.from) : 0
    return left + clamp(share, 0, 1) * (right - left)
  }

  y(value: number): number {
    const [low, high] = this.range
    const { top, bottom } = this.plot
    return bottom - clamp((value - low) / (high - low), 0, 1) * (bottom - top)
  }

  indexAt(x: number): number {
    const { left, right } = this.plot
    const share = clamp((x - left) / (right - left), 0, 1)
    return nearestPoint(this.points, this.from + share * (this.to - this.from))
  }

  line(): XY[] {
    return this.points.flatMap(({ hour, value }) =>
      value === undefined ? [] : [{ x: this.x(hour), y: this.y(value) }],
    )
  }
}

import { clamp } from '../../base/numbers'
import type { HourWindow } from '../hourWindow'
import { curveTextWidth } from './chartText'
import { SmoothLine } from './SmoothLine'

export interface HourPoint {
  /** Hours since the day began. */
  hour: number
  /** A point without a value is left out of the line. */
  value?: number
}

/** Without any value there is nothing to draw, and no scale to draw it on. */
export const hasValues = (points: readonly HourPoint[]) => points.some(({ value }) => value !== undefined)

export interface Plot {
  left: number
  top: number
  right: number
  bottom: number
  /** How wide the values beside it are. */
  axis: number
}

/** In design units. Right of the plot stand the values, below it the hours. */
const axisWidth = 34
const axisHeight = 24

/** How wide an axis with these texts has to be. */
export const axisRoom = (texts: readonly string[]) =>
  Math.max(axisWidth, ...texts.map(text => curveTextWidth(text) + 4))

/** @param axis its width; @param left that of another one, on the left */
export function plotOf(width: number, height: number, axis: number, left = 0): Plot {
  return { left, top: 8, right: width - axis, bottom: height - axisHeight, axis }
}

const niceSteps = [1, 1.5, 2, 2.5, 3, 4, 5, 6, 8, 10]

/**
 * Three steps that take in all values, as small as round figures allow.
 * @param margin room above and below the values, as a share of their range
 */
export function axisRange(
  values: number[],
  margin: number,
  [least, most] = [Number.NEGATIVE_INFINITY, Number.POSITIVE_INFINITY],
): [low: number, high: number] {
  const [min, max] = [Math.min(...values), Math.max(...values)]
  // One value alone has no range to go by.
  const room = max - min < 1e-6 ? 1 : (max - min) * margin
  const [from, to] = [Math.max(least, min - room), Math.min(most, max + room)]
  const power = 10 ** Math.floor(Math.log10((to - from) / 3))
  const steps = [...niceSteps, 20].map(step => step * power)
  const lowest = (step: number) => Math.floor(from / step + 1e-9) * step
  const step = steps.find(each => lowest(each) + 3 * each >= to - 1e-9) ?? to - from
  return [lowest(step), Math.min(most, lowest(step) + 3 * step)]
}

/** Least and greatest value of the axis that these points need. */
export function rangeOf(
  points: HourPoint[],
  { margin = 0.42, limits, holds = [] }: ScaleOptions,
): [number, number] {
  const values = [...points.flatMap(({ value }) => value ?? []), ...holds]
  return axisRange(values.length > 0 ? values : [0], margin, limits)
}

/** Four values in even steps, the highest first. */
export function axisTicks([low, high]: [number, number]): number[] {
  return [0, 1, 2, 3].map(i => high - ((high - low) / 3) * i)
}

type Span = [from: number, to: number]

function spansOf({ start, end }: HourWindow): Span[] {
  if (start === undefined || end === undefined) return []
  if (start <= end) return [[start, end]]
  return [
    [0, end],
    [start, 24],
  ]
}

/** The parts of the drawn hours that lie in a window. */
export function windowSpans(points: HourPoint[], windows: HourWindow[]): Span[] {
  const [first = 0, last = 0] = [points[0]?.hour, points.at(-1)?.hour]
  return windows
    .flatMap(spansOf)
    .map(([from, to]): Span => [Math.max(from, first), Math.min(to, last)])
    .filter(([from, to]) => to > from)
}

/** Names stand above and below the line, so it keeps this far from the plot's edges. */
const edge = 20

export interface ScaleOptions {
  /** Room above and below the line, as a share of its range. */
  margin?: number
  /** Between which values the axis stays: an index of 0 to 100 has no 150. */
  limits?: [least: number, most: number]
  /** Values that the axis must reach, besides those of the points. */
  holds?: readonly number[]
  /** From when to when the plot reaches; else from the first point to the last. */
  hours?: [from: number, to: number]
}

/** Turns hours and values into places of the plot, and back. */
export class CurveScale {
  readonly range: [low: number, high: number]
  /** In design units of the drawing, as `x` and `y` give them. */
  readonly line: SmoothLine
  private readonly from: number
  private readonly to: number

  constructor(
    readonly plot: Plot,
    readonly points: HourPoint[],
    options: ScaleOptions = {},
  ) {
    const { hours } = options
    this.from = hours?.[0] ?? points[0]?.hour ?? 0
    this.to = hours?.[1] ?? points.at(-1)?.hour ?? 24
    this.range = rangeOf(points, options)
    this.line = new SmoothLine(
      points.flatMap(({ hour, value }) => (value === undefined ? [] : { x: this.x(hour), y: this.y(value) })),
    )
  }

  x(hour: number): number {
    const { left, right } = this.plot
    const share = this.to > this.from ? (hour - this.from) / (this.to - this.from) : 0
    return left + clamp(share, 0, 1) * (right - left)
  }

  y(value: number): number {
    const [low, high] = this.range
    const [top, bottom] = [this.plot.top + edge, this.plot.bottom - edge]
    return bottom - clamp((value - low) / (high - low), 0, 1) * (bottom - top)
  }

  hourAt(x: number): number {
    const { left, right } = this.plot
    return this.from + clamp((x - left) / (right - left), 0, 1) * (this.to - this.from)
  }
}

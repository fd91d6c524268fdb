/*
 * Prepares the two series of an hourly chart for drawing, as points and scales with texts for
 * their ticks. pointsOf places the hours on a common time axis, and curvesOf then gives both
 * curves the same reach and, when their units agree, the same values to cover. The list of hours
 * must not be empty, since its first and last entries set the origin and the ends.
 */
import { hourMs } from '../../base/chinaTime'
import { axisTicks, type HourPoint, rangeOf, type ScaleOptions } from '../../common/charts/curvePlot'
import { dateOnly } from '../../common/days'
import { dash } from '../../common/format'
import type { Units } from '../../common/units'
import { type HourSeries, seriesOf, type WeatherChartKind } from './hourlyChartSeries'
import type { HourlyWeather } from './hourlyWeather'

/** One series as a drawing needs it. */
export interface WeatherCurve extends HourSeries {
  /** Their hours count from the first one's midnight on. */
  points: HourPoint[]
  scale: ScaleOptions
  tickText: (value: number) => string
}

/** The line over which the finger moves, and what is drawn beside it. */
export function curvesOf(kind: WeatherChartKind, hours: HourlyWeather[], units: Units) {
  const series = seriesOf(kind, units)
  // Equal units mean one axis. Each scale then has to hold the values of both series, or the
  // higher of the two would leave the drawing.
  const shareAxis = series[0].unit === series[1].unit
  const points = series.map(each => pointsOf(each, hours))
  // Both series have the same hours, so the first one's will do.
  const times = points[0]!.map(({ hour }) => hour)
  // With room for a marker or a bar at either end.
  const reach: [number, number] = [times[0]! - 0.65, times.at(-1)! + 0.65]
  const shared = shareAxis ? valuesOf(points.flat()) : []
  const curves = series.map((each, i): WeatherCurve => {
    const { limits, holds = [] } = each.axis ?? {}
    // For hours 14 to 16 the reach is 13.35 to 16.65. The series' own holds stay in force beside
    // the shared values.
    const scale = { margin: 0.1, hours: reach, limits, holds: [...holds, ...shared] }
    return { ...each, points: points[i]!, scale, tickText: tickText(each.unit) }
  })
  // Found by shape, not by position: with rain and cloud the curve is the second series. Each pair
  // needs exactly one curve for this to work.
  const main = curves.find(({ shape }) => shape === 'curve')!
  const second = curves.find(curve => curve !== main)!
  return { main, second, shareAxis }
}

export const ticksOf = ({ points, scale }: WeatherCurve) => axisTicks(rangeOf(points, scale))

/**
 * Drops missing values but keeps 0.
 */
const valuesOf = (points: HourPoint[]) => points.flatMap(({ value }) => value ?? [])

/**
 * Rounding to three places removes floating-point remains, and Number the trailing zeros:
 * 0.30000000000000004 becomes 0.3.
 */
const tickText = (unit: string) => (value: number) =>
  unit === '%' ? value.toFixed(0) : String(Number(value.toFixed(3)))

/**
 * The count runs on past the next midnight: after a first hour of 22:00, 01:00 is 25 and not 1, so
 * the curve never turns back.
 */
function pointsOf({ text }: HourSeries, hours: HourlyWeather[]): HourPoint[] {
  const midnight = dateOnly(hours[0]!.time).getTime()
  return hours.map(hour => ({
    hour: (hour.time.getTime() - midnight) / hourMs,
    value: text(hour) === dash ? undefined : Number(text(hour)),
  }))
}

/*
 * Draws one chart of the coming hours and, above it, the reading for a single hour. A touch on the
 * curve sets the picked time, from which the nearest hour is found; that index selects both the
 * texts of the reading and the marked point. The drawing itself doesn't depend on the picked time,
 * so it is kept while the finger moves.
 */
import { observer } from 'mobx-react-lite'
import { useMemo, useState } from 'react'
import { hourMs } from '../../base/chinaTime'
import { CurveLabel } from '../../common/charts/CurveLabel'
import { type CurveScale, hasValues } from '../../common/charts/curvePlot'
import { HourCurve } from '../../common/charts/HourCurve'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { dateOnly } from '../../common/days'
import type { Units } from '../../common/units'
import styles from './HourlyCurve.module.css'
import { type WeatherChartKind, weatherChartTip } from './hourlyChartSeries'
import { curvesOf, ticksOf } from './hourlyCurves'
import { type HourlyWeather, nearestHourIndex } from './hourlyWeather'
import { SecondCurve, unitHeight } from './SecondCurve'

interface Props {
  kind: WeatherChartKind
  /** At least one. */
  hours: HourlyWeather[]
  units: Units
}

/** The coming hours. What is forecast for the present one, or for that under the finger, stands above. */
export const HourlyCurve = observer(({ kind, hours, units }: Props) => {
  // A time rather than an index, so that the choice stays at its hour when a newer forecast shifts
  // the list. Until the first touch it is undefined.
  const [picked, setPicked] = useState<Date>()
  const drawing = useMemo(() => drawingOf(kind, hours, units), [kind, hours, units])
  // One index serves for hours and for the drawing's points, so the two lists must run in step.
  const shown = nearestHourIndex(hours, picked)
  const { heading, rows } = weatherChartTip(kind, hours, units)(shown)
  // The curve counts hours from the start of the first hour's day and goes on past 24. With a
  // forecast that begins at 15:00, hour 26 is 02:00 on the next day.
  const pick = (hour: number) => setPicked(new Date(dateOnly(hours[0]!.time).getTime() + hour * hourMs))
  return (
    <>
      <p className={styles.reading}>
        <b>{heading}</b>
        {rows.map(({ colour, label, ...amount }) => (
          <span key={label}>
            <i style={{ background: colour }} />
            {label} <ValueWithUnit {...amount} className={styles.value} />
          </span>
        ))}
      </p>
      <HourCurve {...drawing} marked={drawing.points[shown]!.hour} onPick={pick} />
    </>
  )
})

function drawingOf(kind: WeatherChartKind, hours: HourlyWeather[], units: Units) {
  const { main, second, shareAxis } = curvesOf(kind, hours, units)
  const { points, colour, tickText, unit, scale } = main
  const start = points[0]!.hour
  // A left axis would be useless when the second curve is read on the main one's axis, or has no
  // values.
  const hasLeftAxis = !shareAxis && hasValues(second.points)
  return {
    ...scale,
    label: `${main.name}和${second.name}曲线`,
    height: 170,
    points,
    colour,
    tickText,
    dashedUpTo: start,
    passedUpTo: start,
    hourLabels: points.slice(2, -2).flatMap(({ hour }) => (hour % 6 === 0 ? hour : [])),
    leftTexts: hasLeftAxis ? [second.unit, ...ticksOf(second).map(second.tickText)] : undefined,
    // The main curve's scale is known only when HourCurve calls this, so its unit label and the
    // second curve are made here, to fit the same plot.
    children: (front: CurveScale) => (
      <>
        <CurveLabel
          scale={front}
          x={front.plot.right + front.plot.axis / 2}
          y={unitHeight}
          text={unit}
          axis
        />
        <SecondCurve curve={second} front={front} hasAxis={hasLeftAxis} />
      </>
    ),
  }
}

import { Observer, observer } from 'mobx-react-lite'
import { dayOf, hourMs } from '../../base/chinaTime'
import { clamp } from '../../base/numbers'
import type { CurveMark } from '../../common/charts/CurveDrawing'
import type { CurveScale, HourPoint } from '../../common/charts/curvePlot'
import { HourCurve } from '../../common/charts/HourCurve'
import type { HourWindow } from '../../common/hourWindow'
import { currentSpeeds, type Units, waterHeights } from '../../common/units'
import { userSettings } from '../../store/userSettings'
import { SunArc } from './SunArc'
import type { TideDetailModel } from './TideDetailModel'
import type { TideDetail } from './tideDetail'

export const seriesKinds = {
  tideHeight: { title: '潮高', colour: '#1d4ed8' },
  currentSpeed: { title: '流速', colour: '#0369a1' },
} as const
export type Series = keyof typeof seriesKinds

interface Props {
  model: TideDetailModel
  series: Series
  windows: HourWindow[]
  windowColour: string
}

const wholeDay: [number, number] = [0, 24]
const hourLabels = [0, 12, 24]
const notBelowZero: [number, number] = [0, Number.POSITIVE_INFINITY]

/** Height or current of the day, with the sun behind it. A finger on it only moves the marker. */
export const TideCurve = observer(({ model, series, windows, windowColour }: Props) => {
  const { now, detail, selectedDate } = model
  const { title, colour } = seriesKinds[series]
  const { points, tickText } = drawn(model, series, userSettings.current)
  const sun = sunOf(detail, dayOf(selectedDate))
  const passed = clamp((now.getTime() - selectedDate.getTime()) / hourMs, 0, 24)

  const drawing = {
    label: `${title}曲线`,
    points,
    colour,
    margin: 0.04,
    hours: wholeDay,
    limits: points.every(({ value = 0 }) => value >= 0) ? notBelowZero : undefined,
    dashedUpTo: passed,
    passedUpTo: passed,
    windows,
    windowColour,
    tickText,
    hourLabels,
    marks: extremeMarks(points, tickText),
    onPick: model.pickHour,
    children: (scale: CurveScale) => (
      <SunArc scale={scale} sun={sun} now={model.isToday ? passed : undefined} />
    ),
  }
  return <Observer>{() => <HourCurve {...drawing} marked={model.shownHour} />}</Observer>
})

/** In the user's unit, so that the axis has round figures. */
function drawn({ course, speeds }: TideDetailModel, series: Series, units: Units) {
  if (series === 'tideHeight') {
    const { lengthUnit: unit } = units
    return {
      points: (course?.line.points ?? []).map(({ x, y }) => ({
        hour: x,
        value: waterHeights.in(unit, y / 100),
      })),
      tickText: (value: number) => waterHeights.rounded(value, unit),
    }
  }
  const { currentSpeedUnit: unit } = units
  return {
    points: speeds.points.map(({ x, y }) => ({ hour: x, value: currentSpeeds.in(unit, y) })),
    tickText: (value: number) => currentSpeeds.rounded(value, unit),
  }
}

function extremeMarks(points: Required<HourPoint>[], write: (value: number) => string): CurveMark[] {
  const [first, ...others] = points
  if (!first) return []
  const highest = others.reduce((best, point) => (point.value > best.value ? point : best), first)
  const lowest = others.reduce((best, point) => (point.value < best.value ? point : best), first)
  const marks = [{ ...highest, text: `最高 ${write(highest.value)}` }]
  return highest === lowest
    ? marks
    : [{ ...lowest, text: `最低 ${write(lowest.value)}`, below: true }, ...marks]
}

/** Of the day; an answer that lacks it has that of a day nearby. */
function sunOf(detail: TideDetail | undefined, day: string) {
  const days = detail?.dayWeather.astro ?? []
  return days.find(({ date }) => date.startsWith(day)) ?? days[0]
}

/*
 * Draws one series of the day as an HourCurve in the user's units, with marks at its turns or
 * extremes and the sun's arc behind it. The outer component works out points, marks and limits
 * from the model; the inner Observer reads the shown hour. A picked hour goes to the model through
 * onPick and comes back as the marker, without the points being worked out again.
 */
import { Observer, observer } from 'mobx-react-lite'
import { dayOf, hourMs } from '../../base/chinaTime'
import { clamp } from '../../base/numbers'
import type { CurveMark } from '../../common/charts/CurveDrawing'
import type { CurveScale, HourPoint } from '../../common/charts/curvePlot'
import { HourCurve } from '../../common/charts/HourCurve'
import type { SmoothLine } from '../../common/charts/SmoothLine'
import { type HourWindow, hourText } from '../../common/hourWindow'
import { currentSpeeds, type Units, waterHeights } from '../../common/units'
import { userSettings } from '../../store/userSettings'
import { SunArc } from './SunArc'
import type { TideDetailModel } from './TideDetailModel'
import type { TideDetail } from './tideDetail'

/**
 * TideChart makes its buttons from these keys, in this order.
 */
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
/**
 * Open at the top: it holds just the lower end of the axis.
 */
const notBelowZero: [number, number] = [0, Number.POSITIVE_INFINITY]

/** Height or current of the day, with the sun behind it. A finger on it only moves the marker. */
export const TideCurve = observer(({ model, series, windows, windowColour }: Props) => {
  const { now, detail, selectedDate } = model
  const { title, colour } = seriesKinds[series]
  const { points, marks, tickText } = drawn(model, series, userSettings.current)
  const sun = sunOf(detail, dayOf(selectedDate))
  // Hours of the shown day that are behind us: 15.5 at 15:30 today, 24 for a day that is over, 0
  // for one to come.
  const passed = clamp((now.getTime() - selectedDate.getTime()) / hourMs, 0, 24)

  // Heights may lie below zero, and then the axis must be free to follow them; otherwise it does
  // not go below zero.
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
    marks,
    onPick: model.pickHour,
    // On another day the sun gets no present hour, though passed is then a number too, 0 or 24.
    children: (scale: CurveScale) => (
      <SunArc scale={scale} sun={sun} now={model.isToday ? passed : undefined} />
    ),
  }
  // The shown hour must be read inside this callback. Read above, it would make the whole
  // component depend on it, and each move of the finger would convert all points anew.
  return <Observer>{() => <HourCurve {...drawing} marked={model.shownHour} />}</Observer>
})

/** In the user's unit, so that the axis has round figures. Its turns bear their times and values. */
function drawn(model: TideDetailModel, series: Series, { lengthUnit, currentSpeedUnit }: Units) {
  // Currents bring no turning points of their own, so their marks are the extremes of the drawn
  // points. Heights are marked at the turns of the course, low waters with the text below the
  // curve.
  if (series === 'currentSpeed') {
    const tickText = (value: number) => currentSpeeds.rounded(value, currentSpeedUnit)
    const points = pointsOf(model.speeds, speed => currentSpeeds.in(currentSpeedUnit, speed))
    return { points, tickText, marks: extremeMarks(points, tickText) }
  }
  const { course } = model
  const value = (metres: number) => waterHeights.in(lengthUnit, metres)
  const tickText = (height: number) => waterHeights.rounded(height, lengthUnit)
  return {
    points: course ? pointsOf(course.line, value) : [],
    tickText,
    marks: (course?.turns ?? []).map(({ hour, height, isHigh }) =>
      markAt({ hour, value: value(height) }, tickText, !isHigh),
    ),
  }
}

const pointsOf = ({ points }: SmoothLine, value: (y: number) => number) =>
  points.map(({ x, y }) => ({ hour: x, value: value(y) }))

/** "10:51 5.27" */
const markAt = (
  { hour, value }: Required<HourPoint>,
  write: (value: number) => string,
  below = false,
): CurveMark => ({ hour, value, text: `${hourText(hour)} ${write(value)}`, below })

function extremeMarks(points: Required<HourPoint>[], write: (value: number) => string): CurveMark[] {
  const [first, ...others] = points
  if (!first) return []
  // Strict comparison keeps the earliest of equal values. When all are equal, both searches end at
  // the first point, and one mark is enough.
  const highest = others.reduce((best, point) => (point.value > best.value ? point : best), first)
  const lowest = others.reduce((best, point) => (point.value < best.value ? point : best), first)
  return highest === lowest ? [markAt(highest, write)] : [markAt(lowest, write, true), markAt(highest, write)]
}

/** Of the day; an answer that lacks it has that of a day nearby. */
function sunOf(detail: TideDetail | undefined, day: string) {
  // Dates may carry a time after the day, so the start is compared. Without any sun data the
  // result is undefined.
  const days = detail?.dayWeather.astro ?? []
  return days.find(({ date }) => date.startsWith(day)) ?? days[0]
}

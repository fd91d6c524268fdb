import { Observer, observer } from 'mobx-react-lite'
import type { CurveMark } from '../../common/charts/CurveDrawing'
import type { CurveScale, HourPoint } from '../../common/charts/curvePlot'
import { HourCurve } from '../../common/charts/HourCurve'
import { dayOf, hourOf } from '../../common/chinaTime'
import type { HourWindow } from '../../common/hourWindow'
import { userSettings } from '../../store/userSettings'
import { SunArc } from './SunArc'
import type { TideDetailModel } from './TideDetailModel'
import type { TideDetail, TideHour } from './tideDetail'
import { currentSpeedNumber } from './tideUnits'

export const seriesKinds = {
  tideHeight: { title: '潮高', colour: '#1d4ed8', margin: 0.42, read: (hour: TideHour) => hour.height },
  currentSpeed: { title: '流速', colour: '#0369a1', margin: 0.56, read: (hour: TideHour) => hour.speed },
} as const
export type Series = keyof typeof seriesKinds

interface Props {
  model: TideDetailModel
  series: Series
  windows: HourWindow[]
  windowColour: string
}

const hourLabels = [8, 16]
const notBelowZero: [number, number] = [0, Number.POSITIVE_INFINITY]

/** Height or current of the day, with the sun behind it. A finger on it only moves the marker. */
export const TideCurve = observer(({ model, series, windows, windowColour }: Props) => {
  const { hours, now, detail } = model
  const { currentSpeedUnit } = userSettings.current
  const { title, read, colour, margin } = seriesKinds[series]
  const points = hours.map((hour, i) => ({ hour: hourOfDay(hour, i), value: read(hour) }))
  const passed = hours.findLastIndex(({ dateTime }) => dateTime && dateTime * 1000 <= now.getTime())
  const tickText = (value: number) =>
    series === 'tideHeight' ? (value / 100).toFixed(2) : currentSpeedNumber(value, currentSpeedUnit)
  const sun = sunOf(detail, dayOf(model.shownDate))
  const hourNow = model.isToday ? hourOf(now) : undefined

  const drawing = {
    label: `${title}曲线`,
    points,
    colour,
    margin,
    limits: points.every(({ value = 0 }) => value >= 0) ? notBelowZero : undefined,
    dashedUpTo: Math.max(0, passed),
    passedUpTo: Math.max(0, passed),
    windows,
    windowColour,
    tickText,
    hourLabels,
    marks: extremeMarks(points, tickText),
    onSelect: (index: number) => model.selectHour(index),
    children: (scale: CurveScale) => <SunArc scale={scale} sun={sun} now={hourNow} />,
  }
  return <Observer>{() => <HourCurve {...drawing} selected={model.selectedIndex} />}</Observer>
})

/** An hour without a time stands where its neighbours leave room for it. */
function hourOfDay({ dateTime }: TideHour, index: number): number {
  return dateTime === undefined ? index : hourOf(dateTime * 1000)
}

function extremeMarks(points: HourPoint[], write: (value: number) => string): CurveMark[] {
  const known = points.flatMap(({ value }) => value ?? [])
  if (known.length === 0) return []
  const markOf = (title: string, value: number) => ({
    index: points.findIndex(point => point.value === value),
    text: `${title} ${write(value)}`,
  })
  const highest = markOf('最高', Math.max(...known))
  const lowest = markOf('最低', Math.min(...known))
  return highest.index === lowest.index ? [highest] : [{ ...lowest, below: true }, highest]
}

/** Of the day; an answer that lacks it has that of a day nearby. */
function sunOf(detail: TideDetail | undefined, day: string) {
  const days = detail?.dayWeather.astro ?? []
  return days.find(({ date }) => date.startsWith(day)) ?? days[0]
}

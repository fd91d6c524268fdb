import {
  clockOf,
  dayMs,
  dayOf,
  hourMs,
  hourOf,
  isDay,
  midnightOf,
  midnightText,
} from '../../src/base/chinaTime'
import { convertCoordinates } from '../../src/base/coordinates'
import { clamp, meanOf, rounded } from '../../src/base/numbers'
import { writeAir } from '../../src/common/sky/air'
import { computeSunTimes, type SunTimes } from '../../src/common/sky/sun'
import { cm, valueIn } from '../../src/common/units'
import { refuse } from '../answers'
import type { ServerParts } from '../api'
import { biteAtShore } from '../places/spotBite'
import type { GoldenWindow } from '../world/bite/goldenWindows'
import { closedShoresAround, isClosed } from '../world/geography/banZones'
import { sunHeight } from '../world/sky/climate'
import { forecastDays, skyAt, skyDay } from '../world/sky/sky'
import { foragingOn } from '../world/tides/flats'
import { nextTurningPoint, type TurningPoint, tideHours, turningPoints } from '../world/tides/tidePredictions'
import { hasOneTideADay, type TideStation, tideStations } from '../world/tides/tideStations'

export function tideRoutes(parts: ServerParts) {
  parts.api.post('/v1/tides/getTidesDetail', ({ params, now }) => {
    const stationNo = params.text('stationNo')
    const station = tideStations.find(each => each.stationNo === stationNo) ?? refuse('潮汐站点不存在')
    const day = params.text('day') ?? dayOf(now)
    if (!isDay(day)) refuse('日期无法识别')
    const detail = tideDetail(station, day, now)
    const bite = isForetold(day, now) && biteAtShore(parts, station.position, day)
    return bite
      ? { ...detail, fishingTimeList: inOrder(bite.windows), fishName: bite.species.name }
      : { ...detail, fishingTimeList: [] }
  })
}

/** The sea is known for years ahead, the sky isn't: later days have neither weather nor recommended hours. */
const isForetold = (day: string, now: number) => day <= dayOf(now + (forecastDays - 1) * dayMs)

const inOrder = (windows: readonly GoldenWindow[]) =>
  windows
    .map(({ startHour, endHour }) => ({ start: startHour, end: endHour }))
    .toSorted((a, b) => a.start - b.start)

export function tideDetail(station: TideStation, day: string, now: number) {
  const { lat, lng } = convertCoordinates(station.position, 'gcj02')
  const next = nextTurningPoint(station, day)
  const foretold = isForetold(day, now)
  return {
    stationNo: station.stationNo,
    stationName: station.name,
    ns: rounded(lat, 6),
    ew: rounded(lng, 6),
    isCollection: false,
    chartTides: tideHours(station, day).map(({ time, height, change, rising }) => ({
      dateTime: seconds(time),
      height: valueIn(cm, height, 0),
      speed: valueIn(cm, change * currentPerRise, 0),
      direction: rising ? station.floodTowards : (station.floodTowards + 180) % 360,
      weathers: foretold ? hourWeather(station, time) : undefined,
    })),
    tides: turningPoints(station, day).map(turnAnswer),
    nextTide: next && turnAnswer(next),
    hasOneTideADay: hasOneTideADay(station),
    ...(foretold ? foraging(station, day) : { seaTimeList: [] }),
    dayWeather: dayWeather(station, day, now),
    source: { text: '潮汐数据：TICON-4（CC BY 4.0）', path: '/tide-data.html' },
  }
}

const turnAnswer = ({ time, height }: TurningPoint) => ({
  dateTime: seconds(time),
  height: valueIn(cm, height, 1),
})

/** Metres of coast, to each side, that people reach from a tide station. */
const shoreReach = 20_000

function foraging(station: TideStation, day: string) {
  const { position } = station
  const { outings, whyNot } = isClosed(position, day)
    ? { outings: [], whyNot: '此处禁止采捕' }
    : foragingOn(station, { day, sun: sunOf(station, day), threats: threatsOn(position, day) })
  const windows = outings.map(({ from, until }) => ({
    start: rounded(hourOf(from), 4),
    end: rounded(hourOf(until), 4),
  }))
  return {
    seaTimeList: windows
      .map(({ start, end }) => ({ start: Math.ceil(start), end: Math.floor(end) }))
      .filter(({ start, end }) => start < end),
    /** The same with their minutes: 11.75 is 11:45. */
    seaTimes: windows,
    noSeaTime: whyNot,
    closedShores: closedShoresAround(position, shoreReach, day),
  }
}

/** The weather of an hour holds from half an hour before it. */
const threatsOn = (position: TideStation['position'], day: string) =>
  skyDay(position, day).hours.flatMap(({ time, danger }) =>
    danger ? { danger, from: new Date(+time - hourMs / 2), until: new Date(+time + hourMs) } : [],
  )

/** m/s of current for each metre an hour that the water rises or falls, as in a bay that is open to the sea. */
const currentPerRise = 0.6

function hourWeather({ position }: TideStation, time: Date) {
  const sky = skyAt(position, time)
  const before = skyAt(position, new Date(time.getTime() - hourMs))
  return {
    ...writeAir('tides', sky),
    pressureChange: Math.round(sky.pressure - before.pressure),
    radiation: Math.round(
      1050 * clamp(sunHeight(position, time), 0, 1) ** 1.15 * (1 - 0.72 * sky.cloud ** 2),
    ),
    swellWaveHeight: swellAt(position, time),
  }
}

/** Height in metres of the waves that the last day's wind has raised. */
function swellAt(position: TideStation['position'], time: Date): number {
  const winds = [0, 6, 12, 18].map(ago => skyAt(position, new Date(time.getTime() - ago * hourMs)).windSpeed)
  return rounded(0.2 + 0.016 * meanOf(winds) ** 2, 1)
}

/** The days that the app offers, yesterday to today + 5; the sun also of the day that was asked for. */
function dayWeather(station: TideStation, day: string, now: number) {
  const days = Array.from({ length: 7 }, (_, i) => dayOf(now + (i - 1) * dayMs))
  const sunDays = days.includes(day) ? days : [...days, day]
  return {
    skycon: days.map(each => ({ date: midnightText(each), value: skyDay(station.position, each).skycon })),
    astro: sunDays.map(each => {
      const { sunrise, sunset } = sunOf(station, each)
      return {
        date: midnightText(each),
        sunrise: { time: sunrise && clockOf(sunrise) },
        sunset: { time: sunset && clockOf(sunset) },
      }
    }),
  }
}

const sunOf = ({ position }: TideStation, day: string): SunTimes =>
  computeSunTimes(new Date(midnightOf(day) + 8 * hourMs), position.lat, position.lng)

const seconds = (time: Date) => Math.round(time.getTime() / 1000)

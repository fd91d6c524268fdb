/*
 * Answers what a tide station's day looks like: tide heights, turning points, weather, sun times
 * and the hours for foraging and fishing. The handler settles station and day, fetches a sky and
 * hands them to `tideDetail`; fishing hours are joined on afterwards, as they need the server's
 * parts. The sky may be missing: tides and sun times are answered all the same, while whatever
 * rests on weather becomes undefined or an empty list.
 */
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
import { clamp, rounded } from '../../src/base/numbers'
import { writeAir } from '../../src/shared/sky/air'
import type { Stretch } from '../../src/shared/sky/judgement'
import { computeSunTimes, type SunTimes } from '../../src/shared/sky/sun'
import { cm, valueIn } from '../../src/shared/unitFactors'
import { refuse } from '../answers'
import type { ServerParts } from '../api'
import { biteAt, shoreNear } from '../places/spotBite'
import { type GoldenWindow, inOrder } from '../world/bite/goldenWindows'
import { closedShoresAround, isClosed } from '../world/geography/banZones'
import { sunHeight } from '../world/sky/climate'
import type { Sky } from '../world/sky/Sky'
import { foragingOn } from '../world/tides/flats'
import { nextTurningPoint, type TurningPoint, tideHours, turningPoints } from '../world/tides/tidePredictions'
import { hasOneTideADay, type TideStation, tideStations } from '../world/tides/tideStations'

export function tideRoutes(parts: ServerParts) {
  parts.api.post('/v1/tides/getTidesDetail', async ({ params, now }) => {
    const stationNo = params.text('stationNo')
    const station = tideStations.find(each => each.stationNo === stationNo) ?? refuse('潮汐站点不存在')
    const day = params.text('day') ?? dayOf(now)
    if (!isDay(day)) refuse('日期无法识别')
    // The air of the port, for whoever stands where people fish there.
    const shore = shoreNear(parts, station.position, day)
    const there = await parts.nature.sky(shore, day, { airOf: station.position })
    // Ports lie in shelter.
    const sky = shore === station.position ? there?.sheltered() : there
    const detail = { ...tideDetail(station, day, now, sky), weatherSource: sky && parts.nature.sourceName }
    // No sky, a closed shore and no bite all end in the same answer: an empty list without
    // `fishName`.
    const bite = sky && !isClosed(station.position, day) && biteAt(parts, { sky, day }, 'sea')
    return bite
      ? { ...detail, fishingTimeList: inOrder(bite.windows).map(hoursOf), fishName: bite.species.name }
      : { ...detail, fishingTimeList: [] }
  })
}

const hoursOf = ({ startHour, endHour }: GoldenWindow) => ({ start: startHour, end: endHour })

/** The sea is known for years ahead, the sky isn't: later days have neither weather nor recommended hours. */
export function tideDetail(station: TideStation, day: string, now: number, sky?: Sky) {
  // Only the answer carries these shifted coordinates; sun and closed shores are worked out from
  // `station.position`.
  const { lat, lng } = convertCoordinates(station.position, 'gcj02')
  const next = nextTurningPoint(station, day)
  // Undefined without a sky, which counts as not foretold: `seaTimeList` is then empty and no
  // reason is given. `dangers` is read only on foretold days, so its empty fallback never passes
  // for a calm day.
  const isForetold = sky?.isForetold(day)
  const dangers = sky?.dangersOn(day) ?? []
  const isEstimated = station.accuracy !== 'measured'
  return {
    stationNo: station.stationNo,
    stationName: station.name,
    ns: rounded(lat, 6),
    ew: rounded(lng, 6),
    isCollection: false,
    chartTides: tideHours(station, day).map(({ time, height, rising }) => ({
      dateTime: seconds(time),
      height: valueIn(cm, height, 0),
      direction: currentTowards(station, rising),
      weathers: sky && hourWeather(sky, time),
    })),
    tides: turningPoints(station, day).map(turnAnswer),
    nextTide: next && turnAnswer(next),
    isEstimated,
    hasOneTideADay: hasOneTideADay(station),
    ...sky?.tellDangers(day),
    ...(isForetold ? foraging(station, day, dangers) : { seaTimeList: [] }),
    dayWeather: dayWeather(station, day, now, sky),
    source: {
      text: isEstimated ? '潮汐估算：EOT20、TICON-4（CC BY 4.0）' : '潮汐数据：TICON-4（CC BY 4.0）',
      path: '/tide-data.html',
    },
  }
}

/**
 * The ebb runs opposite to the flood: 250 becomes 430 % 360 = 70. An unknown direction has to
 * leave first, or the sum would give NaN.
 */
const currentTowards = ({ floodTowards }: TideStation, rising: boolean) =>
  floodTowards === undefined || rising ? floodTowards : (floodTowards + 180) % 360

const turnAnswer = ({ time, height }: TurningPoint) => ({
  dateTime: seconds(time),
  height: valueIn(cm, height, 1),
})

/** Metres of coast, to each side, that people reach from a tide station. */
const shoreReach = 20_000

/**
 * A ban takes the same shape as a day without outings, so one return serves both. It lasts to the
 * end of the day, which makes `noSeaTimeUntil` 24.
 */
function foraging(station: TideStation, day: string, dangers: readonly Stretch[]) {
  const { position } = station
  const { outings, whyNot } = isClosed(position, day)
    ? { outings: [], whyNot: { text: '此处禁止采捕', until: midnightOf(day) + dayMs } }
    : foragingOn(station, { day, sun: sunOf(station, day), dangers })
  return {
    /** With their minutes: 11.75 is 11:45. */
    seaTimeList: outings.map(({ from, until }) => ({
      start: rounded(hourOf(from), 4),
      end: rounded(hourOf(until), 4),
    })),
    noSeaTime: whyNot?.text,
    /** Hours since the day began. */
    noSeaTimeUntil: whyNot && rounded((whyNot.until - midnightOf(day)) / hourMs, 4),
    closedShores: closedShoresAround(position, shoreReach, day),
  }
}

/**
 * The pressure change is against an hour earlier, and undefined where the sky has no air for then.
 * Radiation starts from 1050 and shrinks with a low sun and with cloud: at a sun height of 1, half
 * cover leaves 1050 * 0.82 = 861 and full cover 294. The clamp matters at night, since a negative
 * base to the power 1.15 is NaN.
 */
function hourWeather(sky: Sky, time: Date) {
  const air = sky.at(time)
  if (!air) return undefined
  const before = sky.at(time.getTime() - hourMs)
  return {
    ...writeAir('tides', air),
    pressureChange: before && Math.round(air.pressure - before.pressure),
    radiation: Math.round(
      1050 * clamp(sunHeight(sky.place, time), 0, 1) ** 1.15 * (1 - 0.72 * air.cloud ** 2),
    ),
    swellWaveHeight: air.waves,
  }
}

/** The days that the app offers, yesterday to today + 5; the sun also of the day that was asked for. */
function dayWeather(station: TideStation, day: string, now: number, sky?: Sky) {
  const days = Array.from({ length: 7 }, (_, i) => dayOf(now + (i - 1) * dayMs))
  // A day outside the seven goes to the end, so `astro` then has eight entries and may be out of
  // date order.
  const sunDays = days.includes(day) ? days : [...days, day]
  return {
    skycon: days.map(each => ({ date: midnightText(each), value: sky?.day(each)?.skycon })),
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

/**
 * Midnight in China still belongs to the UTC date before; eight hours later it is 00:00 UTC of
 * `day` itself.
 */
const sunOf = ({ position }: TideStation, day: string): SunTimes =>
  computeSunTimes(new Date(midnightOf(day) + 8 * hourMs), position.lat, position.lng)

const seconds = (time: Date) => Math.round(time.getTime() / 1000)

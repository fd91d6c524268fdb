import { gcj02, positionUnder } from '../../base/coordinates'
import {
  anyRecord,
  flat,
  isTrue,
  listOf,
  map,
  named,
  number,
  optional,
  orElse,
  type Reader,
  type RecordOf,
  record,
  text,
} from '../../base/readers'
import { hourOfDay, withAnEnd } from '../../common/hourWindow'
import { openParts } from '../../common/sky/heed'
import { type Air, readAir } from '../../shared/sky/air'
import { judgeAnswer, judged, type Stretch } from '../../shared/sky/judgement'
import { cm, numberIn } from '../../shared/unitFactors'

const nearestWhole = map(number, Math.round)
const wholeCentimetres = map(nearestWhole, value => value * cm)

/** Told in seconds since 1970; some senders write milliseconds. */
const moment = map(number, value => new Date(value > 1e12 ? value : Math.round(value) * 1000))

const seaWeather = {
  /** Pascals within the last hour. */
  pressureChange: optional(number),
  /** W/m² */
  radiation: optional(number),
  /** Metres; negative ones mean that none are known. */
  waves: named('swellWaveHeight', optional(map(number, metres => (metres < 0 ? undefined : metres)))),
}
const readSeaWeather = record(seaWeather)

export interface TideHourWeather extends Air, RecordOf<typeof seaWeather> {}
const readHourWeather: Reader<TideHourWeather> = map(anyRecord, told => ({
  ...readAir.tides(told),
  ...readSeaWeather(told),
}))

const readHour = record({
  time: named('dateTime', optional(moment)),
  /** Metres above the station's datum. */
  height: optional(wholeCentimetres),
  /** Of the current, in m/s. */
  speed: optional(wholeCentimetres),
  /** Degrees that the water runs towards. */
  direction: optional(nearestWhole),
  weather: named('weathers', optional(readHourWeather)),
})

const readTurningPoint = record({
  time: named('dateTime', optional(moment)),
  height: optional(numberIn(cm)),
})

/** Limits a list to what a day can have: a faulty answer with far more would hold up the phone. */
const atMost = <T>(most: number, reader: Reader<T>) =>
  orElse(
    map(listOf(reader), list => list.slice(0, most)),
    [],
  )

const readWindow = map(record({ start: optional(hourOfDay), end: optional(hourOfDay) }), withAnEnd)

/** "06:12" */
const clock = map(anyRecord, moment => text(moment.time))

const readDayWeather = record({
  skycon: atMost(30, record({ date: text, value: optional(text) })),
  astro: atMost(30, record({ date: text, sunrise: optional(clock), sunset: optional(clock) })),
})

const readAnswer = record({
  stationName: optional(text),
  position: optional(flat(positionUnder(gcj02, 'ns', 'ew'))),
  hours: named('chartTides', atMost(150, readHour)),
  /** High and low waters; which is which shows only in comparison. */
  turningPoints: named('tides', atMost(12, readTurningPoint)),
  /** The first one after the day. */
  nextTurningPoint: named('nextTide', optional(readTurningPoint)),
  /** Nobody has measured the port's tides. */
  isEstimated: isTrue,
  /** Else there are two on most days. */
  hasOneTideADay: isTrue,
  fishingWindows: named('fishingTimeList', atMost(12, readWindow)),
  /** Whom the fishing windows are for. */
  fishName: optional(text),
  foragingWindows: named('seaTimeList', atMost(12, readWindow)),
  /** Why there are none of these. */
  noForaging: named('noSeaTime', optional(text)),
  /** The hour at which that is over. */
  noForagingUntil: named('noSeaTimeUntil', optional(number)),
  /** Along the coast, where nobody may fish or gather that day. */
  closedShores: orElse(listOf(text), []),
  ...judged,
  dayWeather: orElse(readDayWeather, { skycon: [], astro: [] }),
  /** The source of the tidal constants, and the page that says more about it. */
  source: optional(record({ text, path: text })),
  weatherSource: optional(text),
})

const judgedHours = ({ hours }: Read<typeof readAnswer>) =>
  judgeAnswer(hours.flatMap(({ time, weather }) => (time ? { ...weather, time } : [])))

/** A station's tides on one day. */
export const readTideDetail = map(readAnswer, day => ({ ...day, reckoned: judgedHours(day) }))

type Read<R> = R extends Reader<infer T> ? T : never
export type TideDetail = Read<typeof readTideDetail>
export type TideHour = Read<typeof readHour>

/** A day's tides without the hours that these dangers close. */
export const tidesUnder = (dangers: readonly Stretch[], day: string, told: TideDetail): TideDetail => ({
  ...told,
  dangers,
  fishingWindows: openParts(dangers, day, told.fishingWindows),
  foragingWindows: openParts(dangers, day, told.foragingWindows, 'flats'),
})

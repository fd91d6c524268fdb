import {
  anyRecord,
  listOf,
  map,
  named,
  number,
  optional,
  orElse,
  type Reader,
  record,
  text,
} from '../../base/readers'
import { hourOfDay, withAnEnd } from '../../common/hourWindow'
import { fromKilometres } from '../../common/units'

const nearestWhole = map(number, Math.round)
/** km/h on the wire, m/s in the app */
const speed = map(number, kmh => kmh / 3.6)
/** Seconds since 1970; some senders write milliseconds. */
const seconds = map(number, value => Math.round(value > 1e12 ? value / 1000 : value))

const readHourWeather = record({
  /** 0 to 1, as is the humidity. */
  cloudrate: optional(number),
  humidity: optional(number),
  /** m/s */
  gust: optional(speed),
  wind: optional(record({ direction: optional(number), speed: optional(speed) })),
  /** mm/h */
  precipitation: optional(number),
  /** Pascals, as is the change within the last hour. */
  pressure: optional(number),
  pressureChange: optional(number),
  /** W/m² */
  radiation: optional(number),
  /** Metres; a negative one means that none is known. */
  swellWaveHeight: optional(map(number, metres => (metres < 0 ? undefined : metres))),
  skyCon: optional(text),
  /** °C */
  temperature: optional(number),
  visibility: fromKilometres,
})

const readHour = record({
  dateTime: optional(seconds),
  /** Centimetres above the station's datum. */
  height: optional(nearestWhole),
  /** cm/s */
  speed: optional(nearestWhole),
  /** Degrees that the water runs towards. */
  direction: optional(nearestWhole),
  weathers: optional(readHourWeather),
})

const readTurningPoint = record({ dateTime: optional(seconds), height: optional(number) })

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

/** A station's tides on one day. */
export const readTideDetail = record({
  stationName: optional(text),
  hours: named('chartTides', atMost(150, readHour)),
  /** High and low waters; which is which shows only in comparison. */
  turningPoints: named('tides', atMost(12, readTurningPoint)),
  fishingWindows: named('fishingTimeList', atMost(12, readWindow)),
  /** Whom the fishing windows are for. */
  fishName: optional(text),
  foragingWindows: named('seaTimeList', atMost(12, readWindow)),
  /** Why there are none of these. */
  noForaging: named('noSeaTime', optional(text)),
  /** Along the coast, where nobody may fish or gather that day. */
  closedShores: orElse(listOf(text), []),
  dayWeather: orElse(readDayWeather, { skycon: [], astro: [] }),
  /** The source of the tidal constants, and the page that says more about it. */
  source: optional(record({ text, path: text })),
})

type Read<R> = R extends Reader<infer T> ? T : never
export type TideDetail = Read<typeof readTideDetail>
export type TideHour = Read<typeof readHour>
export type TideHourWeather = Read<typeof readHourWeather>

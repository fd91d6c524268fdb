import { type LooseRecord, optional, type Reader, record, type Shape, text, under } from '../../base/readers'
import { km, kmh, numberIn, percent, valueIn } from '../unitFactors'

/** Where the answers have a figure. */
interface Places {
  /** In what `/v1/map/weather` says of now. */
  realtime: string | undefined
  /**
   * In its series for the coming hours: the series' name, then that of the value in each entry. Without a network only
   * these tell what is later than the answer.
   */
  hourly: string | undefined
  /** In the weather of a tide station's hours. */
  tides?: string
}
type AirAnswer = keyof Places

interface Figure<T> extends Places {
  read: Reader<T>
  write: (value: T) => unknown
}

/** @param unit that of the answers, when it isn't the app's */
const figure = (places: Places, unit = 1): Figure<number> => ({
  ...places,
  read: numberIn(unit),
  write: value => valueIn(unit, value),
})

/**
 * All that is told of the air at one hour. What the server answers, what the app reads and what it still knows offline
 * follow from these rows.
 */
const figures = {
  /** One of the codes in `words.ts`, or another server's. */
  skycon: {
    realtime: 'skycon',
    hourly: 'skycon.value',
    tides: 'skyCon',
    read: text,
    write: (code: string) => code,
  },
  /** °C */
  temperature: figure({ realtime: 'temperature', hourly: 'temperature.value', tides: 'temperature' }),
  /** °C */
  apparentTemperature: figure({
    realtime: 'apparent_temperature',
    hourly: 'apparent_temperature.value',
    tides: 'apparentTemperature',
  }),
  /** °C */
  dewPoint: figure({ realtime: undefined, hourly: 'dewpoint.value' }),
  /** 0..1 */
  humidity: figure({ realtime: 'humidity', hourly: 'humidity.value', tides: 'humidity' }),
  /** Pascals at sea level. */
  pressure: figure({ realtime: 'pressure', hourly: 'pressure.value', tides: 'pressure' }),
  /** m/s */
  windSpeed: figure({ realtime: 'wind.speed', hourly: 'wind.speed', tides: 'wind.speed' }, kmh),
  /** Degrees that it comes from. */
  windDirection: figure({ realtime: 'wind.direction', hourly: 'wind.direction', tides: 'wind.direction' }),
  /** m/s */
  gust: figure({ realtime: 'wind.gust', hourly: 'gust.value', tides: 'gust' }, kmh),
  /** mm/h */
  precipitation: figure({
    realtime: 'precipitation.local.intensity',
    hourly: 'precipitation.value',
    tides: 'precipitation',
  }),
  /** How likely rain or snow is, 0..1. */
  chanceOfRain: figure({ realtime: undefined, hourly: 'precipitation.probability' }, percent),
  /** The covered part of the sky, 0..1. */
  cloud: figure({ realtime: 'cloudrate', hourly: 'cloudrate.value', tides: 'cloudrate' }),
  /** Metres that one can see. */
  visibility: figure({ realtime: 'visibility', hourly: 'visibility.value', tides: 'visibility' }, km),
  /** Air quality index of China. */
  aqi: figure({ realtime: 'air_quality.aqi.chn', hourly: undefined }),
}

/** The air at some place and time; what nobody tells is missing. */
export type Air = {
  [Name in keyof typeof figures]?: (typeof figures)[Name] extends Figure<infer T> ? T : never
}

const rows = Object.entries(figures) as [keyof Air, Figure<unknown>][]

const readerOf = (answer: AirAnswer) => {
  const shape: Shape = {}
  for (const [name, { [answer]: path, read }] of rows) if (path) shape[name] = optional(under(path, read))
  return record(shape) as Reader<Air>
}

export const readAir: Record<AirAnswer, Reader<Air>> = {
  realtime: readerOf('realtime'),
  hourly: readerOf('hourly'),
  tides: readerOf('tides'),
}

/** As this answer has it. */
export function writeAir(answer: AirAnswer, air: Air): LooseRecord {
  const told: LooseRecord = {}
  for (const [name, { [answer]: path, write }] of rows) {
    if (path && air[name] !== undefined) put(told, path, write(air[name]))
  }
  return told
}

function put(into: LooseRecord, path: string, value: unknown) {
  const names = path.split('.')
  const last = names.pop()!
  let part = into
  for (const name of names) {
    part[name] ??= {}
    part = part[name] as LooseRecord
  }
  part[last] = value
}

import { hourMs } from '../../src/base/chinaTime'
import { rounded } from '../../src/base/numbers'
import { anyRecord, number, type Reader, record } from '../../src/base/readers'
import { apparentTemperature } from '../../src/shared/sky/apparentTemperature'
import { gustOf } from '../../src/shared/sky/danger'
import { hPa, kmh, percent } from '../../src/shared/unitFactors'
import { isDaylight, type SkyPlace, usualWaterTemperature } from '../world/sky/climate'
import type { SkyHour } from '../world/sky/Sky'
import { leastRain, skyCodeOf } from '../world/sky/skyCode'

/** What the service calls each figure, and its unit. */
const figures = {
  temperature: ['temperature_2m', 1],
  apparentTemperature: ['apparent_temperature', 1],
  dewPoint: ['dew_point_2m', 1],
  humidity: ['relative_humidity_2m', percent],
  cloud: ['cloud_cover', percent],
  chanceOfRain: ['precipitation_probability', percent],
  pressure: ['pressure_msl', hPa],
  windSpeed: ['wind_speed_10m', kmh],
  windDirection: ['wind_direction_10m', 1],
  gust: ['wind_gusts_10m', kmh],
  precipitation: ['precipitation', 1],
  visibility: ['visibility', 1],
  uv: ['uv_index', 1],
  code: ['weather_code', 1],
  waves: ['wave_height', 1],
  waterTemperature: ['sea_surface_temperature', 1],
  usAqi: ['us_aqi', 1],
} as const satisfies Record<string, [name: string, unit: number]>
type Figure = keyof typeof figures

/** Told at the end of the hour in which they were measured, and known here by its beginning. */
const ofHourBefore: Figure[] = ['gust', 'precipitation']

/** Each has an address of its own. */
const sea: Figure[] = ['waves', 'waterTemperature']
const quality: Figure[] = ['usAqi']
export const services = {
  air: (Object.keys(figures) as Figure[]).filter(each => ![...sea, ...quality].includes(each)),
  sea,
  quality,
  /** Of the last weeks. */
  frost: ['temperature'] as Figure[],
}

export const namesOf = (asked: readonly Figure[]) => asked.map(figure => figures[figure][0]).join()

/** What is told of a full hour, in the app's units. */
type Told = Partial<Record<Figure, number>>

/** By milliseconds since 1970. */
export type ToldHours = ReadonlyMap<number, Told>

/** Where a value is missing, the others keep their hours. */
const series: Reader<(number | undefined)[]> = value =>
  Array.isArray(value) ? value.map(each => number(each)) : undefined
const readAnswer = record({ hourly: anyRecord })

/** Without these nobody can speak of an hour's weather. */
const core = [
  'temperature',
  'humidity',
  'cloud',
  'pressure',
  'windSpeed',
  'windDirection',
  'precipitation',
  'code',
] as const satisfies Figure[]

const isNeeded = (figure: Figure) => figure === 'waves' || core.some(each => each === figure)

/** In a narrow bay all waves are null. */
const isTold = (values: unknown, figure: Figure) =>
  figure === 'waves' ? Array.isArray(values) : series(values)?.some(value => value !== undefined)

/** Fails on what is no answer of this service. */
export function readHours(answer: unknown, asked: readonly Figure[]): ToldHours {
  const hourly = readAnswer(answer)?.hourly
  const times = series(hourly?.time) ?? []
  if (times.length === 0) throw new Error('its answer has no hours')
  // Such an answer would take the place of a whole one, and with it every warning.
  const missing = asked.find(figure => isNeeded(figure) && !isTold(hourly![figures[figure][0]], figure))
  if (missing) throw new Error(`its answer has no ${figures[missing][0]}`)
  const hours = new Map<number, Told>()
  for (const figure of asked) {
    const [name, unit] = figures[figure]
    const late = ofHourBefore.includes(figure) ? hourMs : 0
    for (const [i, value] of (series(hourly![name]) ?? []).entries()) {
      const told = times[i]
      if (told === undefined || value === undefined) continue
      const time = told * 1000 - late
      hours.set(time, { ...hours.get(time), [figure]: value * unit })
    }
  }
  return hours
}

/** From this code on it thunders. */
const thunder = 95
const fog = [45, 48]

const isKnown = (told: Told): told is Told & Record<(typeof core)[number], number> =>
  core.every(figure => told[figure] !== undefined)

/** Metres of waves that a wind raises on a lake or in a narrow bay. */
const wavesInShelter = (windSpeed: number) => rounded(0.05 * windSpeed, 1)

/**
 * In fresh water, in narrow bays and in some days nobody tells of the water: then it is as warm as usual.
 * @param isSheltered no waves come there from the sea; else they are unknown where nobody tells them
 */
export function skyHourOf(
  place: SkyPlace,
  time: Date,
  told: Told,
  isSheltered: boolean,
): SkyHour | undefined {
  if (!isKnown(told)) return undefined
  const { code, ...air } = told
  const precipitation = air.precipitation < leastRain ? 0 : air.precipitation
  const gust = air.gust && Math.max(air.gust, air.windSpeed)
  const seen = { visibility: Number.POSITIVE_INFINITY, ...air, gust: gustOf(air)!, precipitation }
  return {
    ...air,
    apparentTemperature:
      air.apparentTemperature ??
      rounded(apparentTemperature(air.temperature, air.humidity, air.windSpeed), 1),
    gust,
    time,
    precipitation,
    skycon: fog.includes(code)
      ? 'FOG'
      : skyCodeOf({ ...seen, daylight: isDaylight(place, time), thundery: code >= thunder }),
    waves: air.waves ?? (isSheltered ? wavesInShelter(air.windSpeed) : undefined),
    waterTemperature: air.waterTemperature ?? usualWaterTemperature(place, time),
  }
}

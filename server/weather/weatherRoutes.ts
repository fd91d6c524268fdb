/*
 * Answers the map's weather request with what the sky of a place tells. The route finds the place
 * and its sky; `forecast` samples that sky by the hour and by the day, and `hourly` and `daily`
 * turn the samples into one dated series for each quantity. Hours and days that the sky does not
 * know are dropped, not filled in. No state is kept here between requests.
 */
import { clockOf, dayMs, dayOf, hourMs, midnightText } from '../../src/base/chinaTime'
import { convertCoordinates, type Position } from '../../src/base/coordinates'
import { greatest, meanOf, rounded } from '../../src/base/numbers'
import { writeAir } from '../../src/shared/sky/air'
import { km, kmh, valueIn } from '../../src/shared/unitFactors'
import { refuse } from '../answers'
import type { ServerParts } from '../api'
import { addressAt } from '../world/geography/addresses'
import { home } from '../world/home'
import { forecastSentence } from '../world/sky/forecastSentence'
import { lifeIndices } from '../world/sky/lifeIndices'
import type { Sky, SkyDay, SkyHour } from '../world/sky/Sky'
import { noWeather } from './nature'

export function weatherRoutes({ api, nature }: ServerParts) {
  api.post('/v1/map/weather', async ({ params, now }) => {
    // A request without a whole position is answered for home instead of being refused.
    const place = params.position() ?? home
    const sky = (await nature.sky(place, undefined, { isTown: true })) ?? refuse(noWeather)
    return { ...forecast(sky, now), source: nature.sourceName }
  })
}

/** Today and so many days after it, as far as they are known. */
const forecastDays = 14

function forecast(sky: Sky, now: number) {
  // An unknown hour becomes an empty list, which `flat` removes. Steps count from the present
  // moment and not from the full hour: at 14:20 the sky is asked for 14:20, 15:20 and so on, up to
  // 47 hours ahead.
  const hours = Array.from({ length: 48 }, (_, i) => sky.at(now + i * hourMs) ?? []).flat()
  const days = Array.from(
    { length: 1 + forecastDays },
    (_, i) => sky.day(dayOf(now + i * dayMs)) ?? [],
  ).flat()
  // A partly known forecast still goes out; it takes 48 unknown hours to refuse. If just the
  // present is unknown, `realtime` is an empty object.
  if (hours.length === 0) refuse(noWeather)
  const present = sky.at(now)
  // What `tellDangers` gives is spread last, so its keys would replace others of the same name.
  return {
    realtime: present ? writeAir('realtime', present) : {},
    hourly: hourly(hours),
    daily: { ...daily(days), danger: dangersOf(sky, days), life_index: lifeIndices(days) },
    alert: { adcodes: regionsOf(sky.place).map(name => ({ name })) },
    forecast_keypoint: forecastSentence(sky, new Date(now)),
    ...sky.tellDangers(dayOf(now)),
  }
}

/** The list of dangers ends after some days, and people book their boats earlier. */
const dangersOf = (sky: Sky, days: SkyDay[]) =>
  days.map(({ day }) => ({ date: midnightText(day), value: sky.dangersOf(day) }))

/** A series for each quantity, with an entry for each hour. */
function hourly(hours: SkyHour[]) {
  const told = hours.map(hour => writeAir('hourly', hour) as Record<string, object>)
  // Gathered over all hours, so a quantity that is missing from the first hour still gets its
  // series.
  const quantities = new Set(told.flatMap(hour => Object.keys(hour)))
  // Where an hour lacks the quantity, its entry holds the time alone. That keeps the series
  // equally long, with the same hour at the same index.
  const seriesOf = (quantity: string) =>
    hours.map(({ time }, i) => ({ datetime: `${dayOf(time)}T${clockOf(time)}+08:00`, ...told[i]![quantity] }))
  return Object.fromEntries([...quantities].map(quantity => [quantity, seriesOf(quantity)]))
}

function daily(days: SkyDay[]) {
  // The series all run over the same days, so one index means one date throughout.
  const series = <T extends object>(entry: (day: SkyDay) => T) =>
    days.map(day => ({ date: midnightText(day.day), ...entry(day) }))
  // `write` rounds or converts after the minimum, maximum and mean are found, so the mean is taken
  // from the exact values.
  const range = (
    value: (hour: SkyHour) => number | undefined,
    write: (value: number) => number = each => rounded(each),
  ) =>
    series(({ hours }) => {
      const values = hours.map(value).filter(each => each !== undefined)
      // Without this, a day of unknown values would get Infinity as its minimum; now it keeps its
      // date alone.
      if (values.length === 0) return {}
      return { min: write(Math.min(...values)), max: write(Math.max(...values)), avg: write(meanOf(values)) }
    })
  return {
    temperature: range(hour => hour.temperature),
    apparent_temperature: range(hour => hour.apparentTemperature),
    humidity: range(hour => hour.humidity),
    pressure: range(hour => hour.pressure, Math.round),
    visibility: range(
      hour => hour.visibility,
      metres => valueIn(km, metres, 2),
    ),
    gust: series(({ hours }) => {
      // A day may have no known gust; then `max` stays undefined and nothing is converted.
      const strongest = greatest(hours.map(hour => hour.gust))
      return { max: strongest === undefined ? undefined : valueIn(kmh, strongest) }
    }),
    wind: series(({ hours }) => windRange(hours)),
    wind_08h_20h: series(({ hours }) => windRange(hours.slice(8, 20))),
    skycon: series(day => ({ value: day.skycon })),
    precipitation: series(day => ({
      max: Math.max(...day.hours.map(hour => hour.precipitation)),
      avg: rounded(meanOf(day.hours.map(hour => hour.precipitation))),
      probability: day.chanceOfRain,
    })),
    astro: series(day => ({ sunrise: { time: clock(day.sunrise) }, sunset: { time: clock(day.sunset) } })),
    air_quality: {
      aqi: series(({ hours }) => ({
        avg: { chn: meanAqi(hours.map(({ aqi }) => aqi)), usa: meanAqi(hours.map(({ usAqi }) => usAqi)) },
      })),
    },
  }
}

/**
 * Unknown hours do not count towards the mean: 40, undefined and 61 give 50.5, told as 51. With no
 * known hour the result is undefined, not NaN.
 */
function meanAqi(values: (number | undefined)[]): number | undefined {
  const known = values.filter(value => value !== undefined)
  return known.length > 0 ? Math.round(meanOf(known)) : undefined
}

const clock = (time?: Date) => time && clockOf(time)

/** The weakest, the strongest and the mean wind; the mean has the direction of the strongest. */
function windRange(hours: SkyHour[]) {
  // Sorts a copy. The day's own list must stay in the order of its hours, because `daily`
  // afterwards cuts the hours from 8 to 20 out of it by index. The list may not be empty, as both
  // its ends are read unchecked.
  const bySpeed = hours.toSorted((a, b) => a.windSpeed - b.windSpeed)
  // The second argument replaces the hour's own speed: speeds of 2, 4 and 9 give a mean of 5 with
  // the direction of the 9.
  const wind = (hour: SkyHour, speed = hour.windSpeed) => ({
    speed: valueIn(kmh, speed, 2),
    direction: hour.windDirection,
  })
  const [weakest, strongest] = [bySpeed[0]!, bySpeed.at(-1)!]
  return {
    min: wind(weakest),
    max: wind(strongest),
    avg: wind(strongest, meanOf(hours.map(hour => hour.windSpeed))),
  }
}

/** Province, city and district, as far as they are known. */
function regionsOf(place: Position): string[] {
  const { province, city, district } = addressAt(convertCoordinates(place, 'wgs84'))
  // Where province and city bear one name, the set keeps it once: 北京市, 北京市, 东城区 becomes 北京市, 东城区.
  // Unknown parts are empty texts and drop out, so a place far out at sea gives an empty list.
  return [...new Set([province, city, district])].filter(name => name !== '')
}

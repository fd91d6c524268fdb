import { dayOf, hourMs } from '../../base/chinaTime'
import type { Position } from '../../base/coordinates'
import { anyRecord, type LooseRecord, number, text } from '../../base/values'
import { atClock, dateOnly, presentTime } from '../../common/days'
import { computeSunTimes, type SunTimes } from '../../common/sky/sun'
import { isRainSkycon, skyShortName } from '../../common/sky/words'
import { buildDailyWeather, type DailyWeather } from './dailyWeather'
import { buildHourlyWeather, type HourlyWeather, nearestHourIndex } from './hourlyWeather'
import { dayKeyOf, entriesOf, metresPerSecond } from './weatherSeries'

export interface DayRange {
  min?: number
  max?: number
  avg?: number
}

export interface LifeIndexEntry {
  key: string
  label: string
  /** The level as a number, or a share of the scale. */
  index: string
  /** The level in words, such as "较适宜". */
  desc: string
}

/** The weather of one place as a page shows it. Units as in the series; whatever isn't told is missing. */
export interface WeatherSnapshot {
  loadedAt: Date
  regionName: string
  forecastKeypoint: string
  skycon: string
  skyconText: string
  temperature?: number
  apparentTemperature?: number
  humidity?: number
  pressure?: number
  windSpeed?: number
  gust?: number
  /** mm/h */
  precipitationIntensity?: number
  /** Whole percent. */
  precipitationProbability?: number
  isRaining: boolean
  visibility?: number
  cloudRate?: number
  sunrise?: Date
  sunset?: Date
  todayTemperature: DayRange
  todayHumidity: DayRange
  todayWind: DayRange
  todayVisibility: DayRange
  todayPressure: DayRange
  daily: DailyWeather[]
  hourly: HourlyWeather[]
  lifeIndices: LifeIndexEntry[]
}

/** @param place of the question; without sun times in the answer they are reckoned from it */
export function parseWeatherSnapshot(
  data: LooseRecord,
  place?: Position,
  now = presentTime(),
): WeatherSnapshot {
  const realtime = anyRecord(data.realtime)
  const daily = anyRecord(data.daily)
  const wind = anyRecord(realtime?.wind)
  const local = anyRecord(anyRecord(realtime?.precipitation)?.local)
  const skycon = text(realtime?.skycon) ?? ''
  const precipitationIntensity = number(local?.intensity)
  const hourly = buildHourlyWeather(anyRecord(data.hourly)).slice(0, 24)
  const nearest = hourly[nearestHourIndex(hourly, now)]
  const range = (name: string, read = number) => rangeOf(elementOfToday(entriesOf(daily, name), now), read)
  return {
    loadedAt: now,
    regionName: regionNameOf(data),
    forecastKeypoint: text(data.forecast_keypoint) ?? '',
    skycon,
    skyconText: skyShortName(skycon) ?? '未知天气',
    temperature: number(realtime?.temperature),
    apparentTemperature: number(realtime?.apparent_temperature),
    humidity: number(realtime?.humidity),
    pressure: number(realtime?.pressure),
    windSpeed: metresPerSecond(wind?.speed),
    gust: metresPerSecond(wind?.gust) ?? nearest?.gust,
    precipitationIntensity,
    precipitationProbability: nearest?.precipitationProbability,
    isRaining: isRainingNow(precipitationIntensity, nearest?.precipitation, skycon),
    visibility: number(realtime?.visibility),
    cloudRate: number(realtime?.cloudrate),
    ...sunTimesOf(entriesOf(daily, 'astro'), place, now),
    todayTemperature: range('temperature'),
    todayHumidity: range('humidity'),
    todayWind: range('wind_08h_20h', value => metresPerSecond(anyRecord(value)?.speed)),
    todayVisibility: range('visibility'),
    todayPressure: range('pressure'),
    daily: buildDailyWeather(daily, dateOnly(now)),
    hourly,
    lifeIndices: buildLifeIndices(anyRecord(daily?.life_index), now),
  }
}

/** City and district: the two most local names. */
function regionNameOf(data: LooseRecord): string {
  const names = entriesOf(anyRecord(data.alert), 'adcodes').map(({ name }) => text(name))
  return names
    .filter(name => name !== undefined)
    .slice(-2)
    .join(' ')
}

function elementOfToday(entries: LooseRecord[], now: Date): LooseRecord | undefined {
  return entries.find(entry => dayKeyOf(entry) === dayOf(now)) ?? entries[0]
}

function rangeOf(entry: LooseRecord | undefined, read: (value: unknown) => number | undefined): DayRange {
  return { min: read(entry?.min), max: read(entry?.max), avg: read(entry?.avg) }
}

function sunTimesOf(astro: LooseRecord[], place: Position | undefined, now: Date): SunTimes {
  const today = elementOfToday(astro, now)
  const sunrise = atClock(text(anyRecord(today?.sunrise)?.time), now)
  const sunset = atClock(text(anyRecord(today?.sunset)?.time), now)
  if (sunrise || sunset || !place) return { sunrise, sunset }
  const morning = new Date(dateOnly(now).getTime() + 8 * hourMs)
  return computeSunTimes(morning, place.lat, place.lng)
}

function isRainingNow(intensity = 0, ofTheHour = 0, skycon: string): boolean {
  return intensity > 0.02 || ofTheHour > 0.02 || isRainSkycon(skycon)
}

const lifeIndexLabels = {
  dressing: '穿衣',
  ultraviolet: '紫外线',
  coldRisk: '感冒',
  carWashing: '洗车',
  comfort: '舒适度',
}

function buildLifeIndices(section: LooseRecord | undefined, now: Date): LifeIndexEntry[] {
  return Object.entries(lifeIndexLabels).flatMap(([key, label]) => {
    const today = elementOfToday(entriesOf(section, key), now)
    return today ? [{ key, label, index: text(today.index) ?? '', desc: text(today.desc) ?? '' }] : []
  })
}

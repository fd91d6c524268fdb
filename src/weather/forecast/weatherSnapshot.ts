import { dayOf, hourMs, nearestHour } from '../../base/chinaTime'
import type { Position } from '../../base/coordinates'
import { anyRecord, inside, type LooseRecord, number, record, text } from '../../base/readers'
import { atClock, dateOnly } from '../../common/days'
import { latestDangers } from '../../location/latestDangers'
import { type Air, readAir } from '../../shared/sky/air'
import {
  dangersWithin,
  type Judged,
  judgeAnswer,
  judged,
  type Stretch,
  seenFrom,
} from '../../shared/sky/judgement'
import { computeSunTimes, type SunTimes } from '../../shared/sky/sun'
import { nextDay, restOf, warningsOf } from '../../shared/sky/warnings'
import { isRainSkycon, skyShortName } from '../../shared/sky/words'
import { km, kmh, numberIn } from '../../shared/unitFactors'
import { buildDailyWeather, type DailyWeather } from './dailyWeather'
import { buildHourlyWeather, type HourlyWeather, nearestHourIndex } from './hourlyWeather'
import { dayKeyOf, entriesOf } from './weatherSeries'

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

/** The server's answer about a place. What of it holds for now depends on the hour. */
export interface ToldWeather {
  data: LooseRecord
  /** Without sun times in the answer they are reckoned from it. */
  place?: Position
  time: Date
}

/** The weather of one place as a page shows it: the present air, and what is to come. */
export interface WeatherSnapshot extends Air {
  loadedAt: Date
  regionName: string
  /** Who tells it, or that it is made up. */
  source?: string
  /** Empty when nothing is told, or what was told has grown old. */
  forecastKeypoint: string
  /** Those of today lead the page; the sentence has those of tomorrow. */
  dangers: readonly Stretch[]
  skycon: string
  skyconText: string
  isRaining: boolean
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

/** Whether the weather of the same full hour holds at both. */
const isSameHour = (a: Date, b: Date) => nearestHour(a).getTime() === nearestHour(b).getTime()

/** Measured values are shown while the nearest full hour stays the same, later those of the forecast. */
export function parseWeatherSnapshot({ data, place, time }: ToldWeather, now = time): WeatherSnapshot {
  const daily = anyRecord(data.daily)
  const hourly = buildHourlyWeather(anyRecord(data.hourly)).filter(
    hour => hour.time.getTime() + hourMs > now.getTime(),
  )
  const nearest = hourly[nearestHourIndex(hourly, now)]
  const isPresent = isSameHour(time, now)
  const present: Air =
    (isPresent ? readAir.realtime(data.realtime) : hourly.find(hour => isSameHour(hour.time, now))) ?? {}
  const today = (name: string) => elementOfToday(entriesOf(daily, name), now)
  const own = judgedWeather(data)
  const dangers = place ? latestDangers.at(place, own, time, now) : seenFrom(own.ground, own.dangers)
  const ofTomorrow = dangers.filter(each => warningsOf([each], restOf(dayOf(now), now)).length === 0)
  const warnings = warningsOf(ofTomorrow, nextDay(now))
  // Warnings that came with a newer answer may stand against what was said of rain.
  const allWarnings = (list: readonly Stretch[]) => warningsOf(list, nextDay(now)).join()
  const isSentenceTrue =
    isOfNow(time, now) && ['', allWarnings(seenFrom(own.ground, own.dangers))].includes(allWarnings(dangers))
  const skycon = present.skycon ?? (isPresent ? '' : (text(today('skycon')?.value) ?? ''))
  return {
    ...present,
    loadedAt: time,
    regionName: regionNameOf(data),
    source: text(data.source),
    forecastKeypoint: [isSentenceTrue ? text(data.forecast_keypoint) : '', ...warnings]
      .filter(Boolean)
      .join('；'),
    dangers,
    skycon,
    skyconText: skyShortName(skycon) ?? '未知天气',
    gust: present.gust ?? nearest?.gust,
    chanceOfRain: nearest?.chanceOfRain,
    isRaining: isRainingNow(present.precipitation, nearest?.precipitation, skycon),
    ...sunTimesOf(today('astro'), place, now),
    todayTemperature: rangeOf(today('temperature')),
    todayHumidity: rangeOf(today('humidity')),
    todayWind: rangeOf(today('wind_08h_20h'), inside('speed', numberIn(kmh))),
    todayVisibility: rangeOf(today('visibility'), numberIn(km)),
    todayPressure: rangeOf(today('pressure')),
    daily: buildDailyWeather(daily, dateOnly(now)).map(day => ({
      ...day,
      dangers: [...new Set([...dangersWithin(dangers, day.date.getTime()), ...(day.dangers ?? [])])],
    })),
    hourly: hourly.slice(0, 24),
    lifeIndices: buildLifeIndices(anyRecord(daily?.life_index), now),
  }
}

const readJudged = record(judged)

/** Where the server hasn't judged the hours, the phone does, as far as they are told. */
export function judgedWeather(data: LooseRecord): Partial<Judged> & { until?: Date } {
  const told = readJudged(data)
  if (told?.dangers) return told
  const hourly = buildHourlyWeather(anyRecord(data.hourly))
  return { dangers: judgeAnswer(hourly), until: hourly.at(-1)?.time ?? new Date(0) }
}

/** Whether words such as "未来24小时" and "明天" in the answer are still right. */
const isOfNow = (time: Date, now: Date) =>
  now.getTime() - time.getTime() < hourMs && dayOf(time) === dayOf(now)

/** City and district: the two most local names. */
function regionNameOf(data: LooseRecord): string {
  const names = entriesOf(anyRecord(data.alert), 'adcodes').map(({ name }) => text(name))
  return names
    .filter(name => name !== undefined)
    .slice(-2)
    .join(' ')
}

/** The entry of today, else of the first day that isn't over. */
function elementOfToday(entries: LooseRecord[], now: Date): LooseRecord | undefined {
  const today = dayOf(now)
  return (
    entries.find(entry => dayKeyOf(entry) === today) ??
    entries.find(entry => dayKeyOf(entry) === '' || dayKeyOf(entry) > today)
  )
}

function rangeOf(
  entry: LooseRecord | undefined,
  read: (value: unknown) => number | undefined = number,
): DayRange {
  return { min: read(entry?.min), max: read(entry?.max), avg: read(entry?.avg) }
}

function sunTimesOf(today: LooseRecord | undefined, place: Position | undefined, now: Date): SunTimes {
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

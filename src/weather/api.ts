import { dayMs } from '../base/chinaTime'
import { type Gcj02, readGcj02 } from '../base/coordinates'
import { anyRecord, type LooseRecord, optional, record } from '../base/readers'
import { presentTime } from '../common/days'
import { KeptAnswers } from '../common/loading/KeptAnswers'
import type { Known } from '../common/loading/LoadState'
import { isNear, isUnderSameSky } from '../location/resolvePlace'
import { fetchData } from '../net/answer'
import { apiRequest } from '../net/api'
import type { ToldWeather } from './forecast/weatherSnapshot'

/** Where the weather is asked for. Without a position the server takes the city that it knows best. */
export interface WeatherPlace {
  position?: Gcj02
}

const lastWeather = new KeptAnswers<WeatherPlace, LooseRecord>('weather', {
  subject: record({ position: optional(readGcj02) }),
  answer: anyRecord,
  same: ({ position: a }, { position: b }) => (a && b ? isNear(a, b) : a === b),
  forEverybody: true,
})

export async function fetchWeather({ position }: WeatherPlace, signal: AbortSignal): Promise<ToldWeather> {
  const form = position && { lat: position.lat, lon: position.lng }
  const call = apiRequest('/v1/map/weather', form, { signal })
  const answer = fetchData(call, anyRecord, '天气数据加载失败')
  return { data: await lastWeather.keep({ position }, answer), place: position, time: presentTime() }
}

/** Later than this, nothing that a forecast said is still to come. */
const forecastReach = 15 * dayMs

/**
 * The weather as the phone heard it last. Where the user himself is, the phone
 * rarely knows as well as when it last asked: roughly by its network, measured, or at sea not at all.
 */
export async function findLastWeather(
  { position }: WeatherPlace,
  { ofUser = false } = {},
): Promise<Known<ToldWeather> | undefined> {
  const last = await lastWeather.find(
    { position },
    other => ofUser && (!position || !other.position || isUnderSameSky(position, other.position)),
  )
  if (!last || presentTime().getTime() - last.time.getTime() > forecastReach) return undefined
  return { time: last.time, value: { data: last.value, place: position, time: last.time } }
}

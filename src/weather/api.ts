import { dayMs } from '../base/chinaTime'
import { type Gcj02, readGcj02 } from '../base/coordinates'
import { anyRecord, type LooseRecord, optional, record } from '../base/values'
import { KeptAnswers } from '../common/loading/KeptAnswers'
import type { Known } from '../common/loading/LoadState'
import { isNear, isUnderSameSky } from '../location/resolvePlace'
import { fetchData } from '../net/answer'
import { apiRequest } from '../net/api'
import { parseWeatherSnapshot, type WeatherSnapshot } from './forecast/weatherSnapshot'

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

export async function fetchWeather(
  { position }: WeatherPlace,
  signal: AbortSignal,
): Promise<WeatherSnapshot> {
  const form = position && { lat: position.lat, lon: position.lng }
  const call = apiRequest('/v1/map/weather', form, { signal })
  const answer = fetchData(call, anyRecord, '天气数据加载失败')
  return parseWeatherSnapshot(await lastWeather.keep({ position }, answer), position)
}

/** Later than this, nothing that a forecast said is still to come. */
const forecastReach = 15 * dayMs

/**
 * The weather as the phone heard it last; its forecast is told from now on. Where the user himself is, the phone
 * rarely knows as well as when it last asked: roughly by its network, measured, or at sea not at all.
 */
export async function findLastWeather(
  { position }: WeatherPlace,
  { ofUser = false } = {},
): Promise<Known<WeatherSnapshot> | undefined> {
  const last = await lastWeather.find(
    { position },
    other => ofUser && (!position || !other.position || isUnderSameSky(position, other.position)),
  )
  if (!last || Date.now() - last.time.getTime() > forecastReach) return undefined
  return { ...last, value: { ...parseWeatherSnapshot(last.value, position), loadedAt: last.time } }
}

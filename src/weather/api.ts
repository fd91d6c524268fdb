import { dayMs } from '../base/chinaTime'
import { type Gcj02, readGcj02 } from '../base/coordinates'
import { anyRecord, optional, record } from '../base/readers'
import { KeptQuestion } from '../common/loading/KeptQuestion'
import type { Known } from '../common/loading/LoadState'
import { latestDangers } from '../location/latestDangers'
import { isNear, isUnderSameSky } from '../location/nearness'
import { apiRequest } from '../net/api'
import { trueNow } from '../net/serverClock'
import { judgedWeather, type ToldWeather } from './forecast/weatherSnapshot'

/** Where the weather is asked for. Without a position the server takes the city that it knows best. */
export interface WeatherPlace {
  position?: Gcj02
}

const isSamePlace = ({ position: a }: WeatherPlace, { position: b }: WeatherPlace) =>
  a && b ? isNear(a, b) : a === b

const weather = new KeptQuestion('weather', record({ position: optional(readGcj02) }), anyRecord, 5, {
  same: isSamePlace,
  forEverybody: true,
})

export async function fetchWeather({ position }: WeatherPlace, signal: AbortSignal): Promise<ToldWeather> {
  const form = position && { lat: position.lat, lon: position.lng }
  const call = apiRequest('/v1/map/weather', form, { signal })
  const data = await weather.ask({ position }, call, '天气数据加载失败')
  const judged = judgedWeather(data)
  latestDangers.learn(position, judged, judged.until)
  return { data, place: position, time: new Date(trueNow()) }
}

/** A forecast says nothing of the time after that. */
const forecastReach = 15 * dayMs

/**
 * The last weather that the phone has kept. For the user's own place (`ofUser`), that of a place up to 50 km away
 * serves, too: the phone may know its position less exactly than before, or at sea not at all.
 */
export async function findLastWeather(
  { position }: WeatherPlace,
  { ofUser = false } = {},
): Promise<Known<ToldWeather> | undefined> {
  const last = await weather.known(
    { position },
    other => ofUser && (!position || !other.position || isUnderSameSky(position, other.position)),
  )
  if (!last || trueNow() - last.time.getTime() > forecastReach) return undefined
  return { time: last.time, value: { data: last.value, place: position, time: last.time } }
}

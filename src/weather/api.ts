import type { Gcj02 } from '../common/coordinates'
import { anyRecord } from '../common/values'
import { fetchData } from '../net/answer'
import { apiRequest } from '../net/api'
import { parseWeatherSnapshot, type WeatherSnapshot } from './forecast/weatherSnapshot'

/** Without a place the server takes the city that it knows best. */
export async function fetchWeather(place: Gcj02 | undefined, signal: AbortSignal): Promise<WeatherSnapshot> {
  const form = place && { lat: place.lat, lon: place.lng }
  const call = apiRequest('/v1/map/weather', form, { signal })
  return parseWeatherSnapshot(await fetchData(call, anyRecord, '天气数据加载失败'), place)
}

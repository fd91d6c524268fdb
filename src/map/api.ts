import { fetchData } from '../net/answer'
import { apiGet } from '../net/api'
import { type MapSource, readMapSources } from '../shared/mapSource'

/** Every base map and road network that is offered to the user, their own among them. */
export function fetchMapSources(signal?: AbortSignal): Promise<MapSource[]> {
  return fetchData(apiGet('/v2/fisherMap/defaultMap', {}, { signal }), readMapSources, '加载图源失败')
}

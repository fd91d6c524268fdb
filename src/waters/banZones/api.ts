import { convertBox } from '../../base/coordinates'
import { loadFailedText } from '../../common/loading/LoadState'
import type { MapRegion } from '../../map/mapReports'
import { fetchData } from '../../net/answer'
import { apiGet } from '../../net/api'
import { readBanZoneCollection } from './banZone'

export function fetchBanZones({ box, zoom }: MapRegion, signal: AbortSignal) {
  const { west, south, east, north } = convertBox(box, 'wgs84')
  const question = { minLng: west, minLat: south, maxLng: east, maxLat: north, zoom: Math.trunc(zoom) }
  return fetchData(apiGet('/v1/banZone/bbox', question, { signal }), readBanZoneCollection, loadFailedText)
}

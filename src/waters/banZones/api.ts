/*
 * Asks the server for the ban zones in a region of the map, and finds the last answer again.
 */
import { convertBox } from '../../base/coordinates'
import { loadFailedText } from '../../common/loading/LoadState'
import { PlainQuestion } from '../../common/loading/PlainQuestion'
import type { MapRegion } from '../../map/mapReports'
import { apiGet } from '../../net/api'
import { asOfToday } from '../ofToday'
import { inDoubt, readBanZoneCollection } from './banZone'

/** Kept whatever region they were about. */
const banZones = new PlainQuestion('banZones', readBanZoneCollection, { forEverybody: true })

export function fetchBanZones({ box, zoom }: MapRegion, signal: AbortSignal) {
  // The box may be in another coordinate system, but the question is put in WGS 84, with a whole
  // zoom: 8.7 is sent as 8.
  const { west, south, east, north } = convertBox(box, 'wgs84')
  const question = { minLng: west, minLat: south, maxLng: east, maxLat: north, zoom: Math.trunc(zoom) }
  return banZones.ask(apiGet('/v1/banZone/bbox', question, { signal }), loadFailedText)
}

/**
 * inDoubt marks each zone as banned, for answers of another day.
 */
export const findLastBanZones = () => asOfToday(banZones.known(), inDoubt)

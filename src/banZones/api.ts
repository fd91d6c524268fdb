import { convertBox, type Position } from '../base/coordinates'
import { isSameDay, presentTime } from '../common/days'
import { asOfToday } from '../common/loading/ofToday'
import { PlainQuestion } from '../common/loading/PlainQuestion'
import type { MapRegion } from '../map/mapReports'
import { apiGet } from '../net/api'
import { loadFailedText } from '../net/userTexts'
import { deployment } from '../platform/deployment'
import { inDoubt, isClosedBy, readBanZoneCollection } from './banZone'

/** Kept whatever region they were about. */
const banZones = new PlainQuestion('banZones', readBanZoneCollection, { forEverybody: true })
const allBanZones = new PlainQuestion('allBanZones', readBanZoneCollection, { forEverybody: true })

/**
 * Degrees by which the question reaches beyond the view. Who starts without a network is seldom where he looked last,
 * but mostly near there. The maker's server is asked for the view alone.
 */
const margin = deployment.ownServer ? 0.5 : 0

export function fetchBanZones({ box, zoom }: MapRegion, signal: AbortSignal) {
  const { west, south, east, north } = convertBox(box, 'wgs84')
  const question = {
    minLng: west - margin,
    minLat: south - margin,
    maxLng: east + margin,
    maxLat: north + margin,
    zoom: Math.trunc(zoom),
  }
  return banZones.ask(apiGet('/v1/banZone/bbox', question, { signal }), loadFailedText)
}

const china = { minLng: 73, minLat: 17, maxLng: 136, maxLat: 54, zoom: 12 }

/** For a start without a network far from where the user looked last: our own server has few enough to keep them all. */
export async function keepAllBanZones() {
  if (!deployment.ownServer) return
  const last = await allBanZones.known()
  if (last && isSameDay(last.time, presentTime())) return
  await allBanZones.ask(apiGet('/v1/banZone/bbox', china), loadFailedText)
}

export const findLastBanZones = () =>
  asOfToday(
    allBanZones.known().then(all => all ?? banZones.known()),
    inDoubt,
  )

/** Whether fishing is forbidden there today, as far as the phone has kept it. */
export const isKnownAsClosed = async (place: Position) =>
  isClosedBy((await findLastBanZones())?.value ?? [], place)

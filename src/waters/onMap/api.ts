/*
 * Asks the server for points and waters in a region and keeps the answers by region, so that the
 * overlays can first look up what is already known. The fetch functions start a request and hand
 * it to the matching store, which holds the reader for the answer and the rule for telling places
 * apart. Rivers and lakes have a store each. The check for water near a position stands alone and
 * keeps nothing.
 */
import { type Box, convertBox, convertCoordinates, latLon, type Position } from '../../base/coordinates'
import type { MapRegion } from '../../map/mapReports'
import { answer } from '../../net/answer'
import { apiGet } from '../../net/api'
import { loadFailedText } from '../../net/userTexts'
import { serverCode } from '../../shared/serverCode'
import { placeKey } from '../place'
import { type AskedRegion, KeptRegions } from './KeptRegions'
import { readPointGroups } from './pointFeature'
import { readWaterAnswer, type WaterFeature } from './waterFeature'

/** GCJ-02, as the server wants all boxes but that of the ban zones. */
function corners(box: Box) {
  const { north, south, east, west } = convertBox(box, 'gcj02')
  return { maxLat: north, minLat: south, maxLon: east, minLon: west }
}

/**
 * Keyed by type and id together, because points of different types can have the same id.
 */
const points = new KeptRegions('mapPoints', {
  read: readPointGroups,
  keyOf: placeKey,
  positionOf: ({ position }) => position,
  typeOf: ({ placeType }) => placeType,
})
const keptWaters = (name: string, geomClass: GeomClass) =>
  new KeptRegions(name, {
    read: readWaterAnswer(geomClass),
    // The id is enough here, since lines and areas never share a store.
    keyOf: ({ id }) => id,
    positionOf: ({ center }) => center,
  })
const waters = { line: keptWaters('mapRivers', 'line'), area: keptWaters('mapLakes', 'area') }

export const findKnownPoints = points.known
export const findKnownWaters = (geomClass: GeomClass, region: MapRegion) => waters[geomClass].known(region)

export function fetchPointGroups(region: Required<AskedRegion>, signal: AbortSignal) {
  // The types go out as one text, such as '17,19'.
  const question = { type: region.types.join(','), ...corners(region.box) }
  const call = apiGet('/v1/fisherMap/newMapData', question, { signal, needSign: true })
  return points.ask(region, call, loadFailedText)
}

export type GeomClass = WaterFeature['geomClass']

/** Up to each zoom, how many waters fit the screen, and the area that a lake needs to be shown. */
const waterLimits = [
  { zoom: 6, line: 30, area: 50, leastArea: 50 },
  { zoom: 8, line: 60, area: 80, leastArea: 10 },
  { zoom: 10, line: 100, area: 120, leastArea: 1 },
  { zoom: 11, line: 150, area: 200, leastArea: 0.1 },
  { zoom: Number.POSITIVE_INFINITY, line: 200, area: 300, leastArea: 0 },
]

export function fetchWaters(geomClass: GeomClass, region: MapRegion, signal: AbortSignal) {
  const { box, zoom } = region
  // The first row that reaches the zoom counts, so the rows must stay in rising order; the last
  // one takes whatever is left. At zoom 8.5 the row for 10 applies, with 100 lines or 120 areas,
  // though the zoom sent is 8.
  const limits = waterLimits.find(row => zoom <= row.zoom)!
  const question = {
    geomClass,
    ...corners(box),
    geometry: 'true',
    zoom: Math.trunc(zoom),
    limit: limits[geomClass],
    ...(geomClass === 'area' && limits.leastArea > 0 && { min_area: limits.leastArea }),
  }
  const call = apiGet('/v1/waterAreas/queryBox', question, { signal })
  return waters[geomClass].ask(region, call, loadFailedText)
}

/** Whether somebody there could be fishing; a server that cannot tell says no. */
export async function isNearWater(place: Position, signal: AbortSignal): Promise<boolean> {
  const asked = latLon(convertCoordinates(place, 'gcj02'))
  const { code } = await answer(apiGet('/v1/waterAreas/nearestCheck', asked, { signal }))
  // Only the code for success means yes; any other code that comes back gives false.
  return code === serverCode.success
}

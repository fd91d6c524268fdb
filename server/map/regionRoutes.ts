/*
 * Answers the map's requests for what lies in a box: points of places and catches, waters and ban
 * zones as GeoJSON, and whether there is water near a position. The routes for a box read its
 * corners with readBox, keep what meets it, and leave the drawing of waters and zones to the
 * feature functions, which thin shapes by zoom. Coordinates have to be in the system of the data
 * before they are compared, so the system is named wherever a box or position is read or
 * converted.
 */
import { dayOf } from '../../src/base/chinaTime'
import {
  type Box,
  boxContains,
  convertBox,
  convertCoordinates,
  type System,
} from '../../src/base/coordinates'
import { clamp } from '../../src/base/numbers'
import { placeKind } from '../../src/shared/placeKind'
import { isInSeason } from '../../src/shared/season'
import { latLon, refuse } from '../answers'
import type { ServerParts } from '../api'
import { fishedPlaceAt } from '../catches/placeAt'
import type { Params } from '../params'
import type { Places } from '../places/places'
import { allBanZones, banTypes } from '../world/geography/banZones'
import { isNearWater } from '../world/geography/nearWater'
import { lakes, type River, rivers, showsFrom } from '../world/geography/waters'
import { layerCategories } from '../world/places/layerCategories'
import { tideStations } from '../world/tides/tideStations'
import { areaFeature, crosses, lakeFeature, riverFeature } from './regionFeatures'

/** On maps of a larger region the signs of waters would cover the names of cities. There the map's own names are enough. */
const signsFrom = 7

/** What lies in the part of the map that the user looks at. */
export function regionRoutes({ api, places, catches }: ServerParts) {
  api.get('/v2/water/mapLayerDict', { signedIn: true }, () => layerCategories)

  api.get('/v1/fisherMap/newMapData', { signedIn: true }, ({ params }) => {
    const box = readBox(params, 'gcj02')
    // A type asked for twice is answered once. "8,8,x" becomes 8 and NaN, and a missing parameter
    // becomes 0; the filter below drops NaN and 0.
    const types = new Set((params.text('type') ?? '').split(',').map(Number))
    return [...types]
      .filter(type => Number.isInteger(type) && type > 0)
      .map(type => ({
        type,
        extData: null,
        geoData: type === placeKind.catch ? catchPoints(box) : pointsIn(places, box, type, caughtAt()),
      }))
  })

  /** A tap opens the newest of a place's catches. Nobody is led to a place that has closed for good. */
  function catchPoints(box: Box) {
    // A catch without a place has the placeId undefined, which is not among the closed ids, so it
    // stays on the map.
    const closed = new Set<number | undefined>(places.closed().map(({ id }) => id))
    return catches
      .recentPoints()
      .filter(({ position, placeId }) => boxContains(box, position) && !closed.has(placeId))
      .map(({ id, name, position, count }) => ({
        id: String(id),
        name,
        ...latLon(position),
        free: true,
        num: count,
      }))
  }

  /** How many were caught lately at each fishing place. */
  const caughtAt = () => new Map(catches.recentPoints().map(({ placeId, count }) => [placeId, count]))

  api.get('/v1/waterAreas/queryBox', { signedIn: true }, ({ params }) => {
    // The shapes of waters are compared in wgs84, and riverFeature gets this same converted box.
    const box = convertBox(readBox(params, 'gcj02'), 'wgs84')
    const zoom = params.whole('zoom') ?? 12
    // Keeps the later slice within bounds: 900 becomes 500, and -5 becomes 0. A negative end would
    // make slice count from the back of the list.
    const limit = clamp(params.whole('limit') ?? 100, 0, 500)
    const isLine = params.text('geomClass') === 'line'
    const smallest = params.number('min_area') ?? 0
    // Waters without a name are left out, and min_area concerns lakes only. For a lake the first
    // ring, its shore, is held against the box.
    const inView = isLine
      ? rivers.filter(river => river.name && crosses(river.line, box))
      : lakes.filter(lake => lake.name && lake.areaKm2 >= smallest && crosses(lake.rings[0]!, box))
    // The zoom is asked before the cut, so that waters too small for this zoom don't use up the
    // limit.
    const shown = inView.filter(water => showsFrom(zoom, water)).slice(0, limit)
    /** A long canal comes in pieces, which need one sign between them. */
    const bearsSign = (river: River) => {
      const pieces = shown.filter(each => 'line' in each && each.wholeId === river.wholeId)
      // The sign goes to the first piece whose centre is in view, or else to the first piece
      // shown. The river is itself among the shown ones, so the list is never empty and just one
      // piece bears the sign.
      return river === (pieces.find(({ center }) => boxContains(box, center)) ?? pieces[0])
    }
    // Counted in one call for all shown waters. The lookup below relies on an entry for each id,
    // even where nothing was caught.
    const caught = catches.countAtWaters(shown.map(({ id }) => id))
    // A river seen from near may give no feature at all, when none of its banks reach into the
    // box.
    const features = shown.flatMap(water => {
      const hasSign = zoom >= signsFrom && (!('line' in water) || bearsSign(water))
      const view = { zoom, box, catches: caught.get(water.id)!, hasSign }
      return 'line' in water ? riverFeature(water, view) : lakeFeature(water, view)
    })
    return { type: 'FeatureCollection', features }
  })

  api.get('/v1/waterAreas/nearestCheck', ({ params }) => {
    const at = params.position() ?? refuse('缺少位置')
    const position = convertCoordinates(at, 'wgs84')
    // A position passes if either check finds something, so a known fishing place counts even
    // without water near it. Passing has no content of its own; only the refusal carries a
    // message.
    if (!isNearWater(position) && !fishedPlaceAt(places, position)) refuse('附近没有水域', 404)
  })

  api.get('/v1/banZone/bbox', ({ params, now }) => {
    const box = readBox(params, 'wgs84')
    const zoom = params.whole('zoom') ?? 12
    // Taken once, so all zones of an answer are judged by the same day.
    const day = dayOf(now)
    return {
      type: 'FeatureCollection',
      features: allBanZones().flatMap(zone => {
        // The polygons are split off because they go into the geometry; left in, they would be
        // sent again with the properties of each feature.
        const { polygons, ...described } = zone
        const isCurrentlyBanned = isInSeason(zone.season, day)
        // Fields of the ban type come last and win over fields of the same name in the zone.
        const properties = { ...described, isCurrentlyBanned, ...banTypes[zone.typeCode] }
        // Each polygon is tested by itself, so a zone with several parts sends only those that
        // meet the box, and a zone with none sends nothing.
        return areaFeature(
          polygons.filter(([shore]) => crosses(shore!, box)),
          zoom,
          properties,
        )
      }),
    }
  })
}

function pointsIn(places: Places, box: Box, type: number, caughtAt: Map<number | undefined, number>) {
  // Tide stations are kept apart from the places and get the same three fields here, so that one
  // path serves both.
  const stations = tideStations.map(({ stationNo, name, position }) => ({ id: stationNo, name, position }))
  const all = type === placeKind.tideStation ? stations : places.ofKind(type)
  // Catches are counted by the numeric id of a place, so an id that isn't a number gets no num.
  return all
    .filter(({ position }) => boxContains(box, position))
    .map(({ id, name, position }) => ({
      id: String(id),
      name,
      ...latLon(position),
      free: type !== placeKind.fishingGround,
      num: typeof id === 'number' ? caughtAt.get(id) : undefined,
    }))
}

/** The corners go by two sets of names. */
function readBox<S extends System>(params: Params, system: S): Box<S> {
  // The first name with a value wins. Only undefined is passed over, so a side at 0 degrees counts
  // as given.
  const side = (...names: string[]) =>
    names.map(name => params.number(name)).find(value => value !== undefined) ?? refuse('缺少地图范围')
  return {
    west: side('minLon', 'minLng'),
    south: side('minLat'),
    east: side('maxLon', 'maxLng'),
    north: side('maxLat'),
    system,
  }
}

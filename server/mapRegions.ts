/*
 * Answers the map's requests for the layers on offer and for the points, waters and ban zones in a
 * box, and tells whether there is water near a position. A request's corners become a box in a
 * named coordinate system, which is converted where the data needs another one. Lists held by the
 * imported modules are then filtered by that box, and shapes are thinned to suit the zoom before
 * they go out as GeoJSON. The helpers below the routes keep no state between requests.
 */
import {
  type Box,
  boxContains,
  convertBox,
  convertCoordinates,
  gcj02,
  type System,
} from '../src/common/coordinates'
import { refuse, type ServerParts } from './api'
import type { Params } from './params'
import { BAN_TYPES, banZones, isBannedOn } from './world/banZones'
import { isNearWater } from './world/nearWater'
import { PLACE_KINDS, places } from './world/places'
import { simplifyLine, simplifyRing } from './world/simplify'
import { tideStations } from './world/tideStations'
import { activityAt, type Lake, lakes, type River, rivers } from './world/waters'

/**
 * Longitude comes first, as in GeoJSON, while gcj02 below takes the latitude first.
 */
type Ring = [lng: number, lat: number][]

/** What lies in the part of the map that the user looks at. */
export function mapRegionRoutes({ api }: ServerParts) {
  // The list is declared further down, which works because it is read only when a request comes
  // in.
  api.get('/v2/water/mapLayerDict', { signedIn: true }, () => layerCategories)

  api.get('/v1/fisherMap/newMapData', { signedIn: true }, ({ params }) => {
    const box = readBox(params, 'gcj02')
    // Empty parts become 0 and words become NaN, and the filter below drops both: "8,,x" leaves 8.
    // A type named twice is answered twice.
    const types = (params.text('type') ?? '').split(',').map(Number)
    return types
      .filter(type => Number.isInteger(type) && type > 0)
      .map(type => ({ type, extData: null, geoData: pointsIn(box, type) }))
  })

  api.get('/v1/waterAreas/queryBox', { signedIn: true }, ({ params }) => {
    // The lines and rings of waters are compared in wgs84, so the box has to be converted before
    // crosses sees it.
    const box = convertBox(readBox(params, 'gcj02'), 'wgs84')
    const zoom = params.whole('zoom') ?? 12
    // 100 when nothing is asked for, and at most 500: a limit of 900 becomes 500.
    const limit = Math.min(500, params.whole('limit') ?? 100)
    // Both branches test name and box before the cut, so the limit counts only waters in view. For
    // lakes min_area is tested as well, and without it every size passes.
    const features =
      params.text('geomClass') === 'line'
        ? rivers
            .filter(river => river.name && crosses(river.line, box))
            .slice(0, limit)
            .flatMap(riverFeature(zoom))
        : lakes
            .filter(
              lake =>
                lake.name && lake.areaKm2 >= (params.number('min_area') ?? 0) && crosses(lake.rings[0]!, box),
            )
            .slice(0, limit)
            .flatMap(lakeFeature(zoom))
    return { type: 'FeatureCollection', features }
  })

  api.get('/v1/waterAreas/nearestCheck', ({ params }) => {
    // Only a missing number is refused; 0 is a valid coordinate and passes ??.
    const at = gcj02(params.number('lat') ?? refuse('缺少位置'), params.number('lon') ?? refuse('缺少位置'))
    if (!isNearWater(convertCoordinates(at, 'wgs84'), 500)) refuse('附近没有水域', 404)
  })

  api.get('/v1/banZone/bbox', ({ params, now }) => {
    const box = readBox(params, 'wgs84')
    const zoom = params.whole('zoom') ?? 12
    // Eight hours are added so that the UTC text of toISOString shows the day in China: at 17:00
    // UTC it is already 01:00 of the next day there. The slice keeps month and day, as in "06-01".
    const day = new Date(now + 8 * 3_600_000).toISOString().slice(5, 10)
    return {
      type: 'FeatureCollection',
      features: banZones
        .filter(({ rings }) => rings.some(ring => crosses(ring, box)))
        .flatMap(zone => {
          const { id, name, typeCode, province, rings } = zone
          // Judged by the day of the request and not stored, so the same zone can be open in one
          // answer and banned in another.
          const isCurrentlyBanned = isBannedOn(zone, day)
          const properties = { id, name, typeCode, province, isCurrentlyBanned, ...BAN_TYPES[typeCode] }
          // Each ring becomes a polygon of its own, so no ring of a zone is taken for a hole in
          // another. As the filter asks for just one ring in the box, the others of that zone are
          // sent along.
          return areaFeature(
            rings.map(ring => [ring]),
            zoom,
            properties,
          )
        }),
    }
  })
}

/**
 * Built once when the module loads. It can call group before its place in the text because
 * function declarations are hoisted.
 */
const layerCategories = [
  group(1, '水域', '江河湖库', [
    [6, '河流', '河流与运河'],
    [7, '湖库', '湖泊与水库'],
  ]),
  group(2, '钓点', '可以下竿的地方', [
    [8, '钓点', '野钓点位'],
    [9, '钓场', '收费钓场'],
    [10, '桥梁', '跨水桥梁'],
    [12, '渔获', '钓友晒出的渔获'],
  ]),
  group(3, '站点', '水质、水文与潮汐', [
    [13, '水质站点', '水质监测站'],
    [14, '水文站点', '水位观测站'],
    [15, '潮汐观测站', '潮汐预报站'],
  ]),
  group(4, '周边', '补给与鲜货', [
    [17, '渔具店', '渔具与鱼饵'],
    [18, '菜市场', '水产与菜市场'],
  ]),
]

/**
 * Children get the same fields as their group, with an empty subList, so both levels can be read
 * alike. The inner id, name and des hide those of the group.
 */
function group(id: number, name: string, des: string, children: [id: number, name: string, des: string][]) {
  const subList = children.map(([id, name, des]) => ({ id, name, des, icon: '', show: 1, subList: [] }))
  return { id, name, des, icon: '', show: 1, subList }
}

function pointsIn(box: Box, type: number) {
  const stations = tideStations.map(({ stationNo, name, position }) => ({ id: stationNo, name, position }))
  // Tide stations come from a list of their own. A type that no place has gives an empty list and
  // no error.
  const all = type === PLACE_KINDS.tideStation ? stations : places.filter(place => place.kind === type)
  return all
    .filter(({ position }) => boxContains(box, position))
    .map(({ id, name, position }) => {
      // Converted only for the answer, after the box was tested with the position as stored. The
      // longitude goes out under the name lon.
      const { lat, lng } = convertCoordinates(position, 'gcj02')
      return { id: String(id), name, lat, lon: lng, free: type !== PLACE_KINDS.ground }
    })
}

/** The corners go by two sets of names. */
function readBox<S extends System>(params: Params, system: S): Box<S> {
  // Tries the names in order and takes the first that has a number, so minLon wins over minLng. If
  // none has one, the whole request is refused.
  const side = (...names: string[]) =>
    names.map(name => params.number(name)).find(value => value !== undefined) ?? refuse('缺少地图范围')
  // The system is only noted here, nothing is converted: the caller has to know in which one the
  // corners were sent.
  return {
    west: side('minLon', 'minLng'),
    south: side('minLat'),
    east: side('maxLon', 'maxLng'),
    north: side('maxLat'),
    system,
  }
}

/** Whether the line's own box and the other one meet. */
function crosses(line: Ring, { west, south, east, north }: Box): boolean {
  const lngs = line.map(([lng]) => lng)
  const lats = line.map(([, lat]) => lat)
  // No point has to lie inside: from 117 to 120 a line reaches a box from 118 to 119, since 120 is
  // at least 118 and 117 at most 119. A slanted line that passes a corner outside may count too,
  // and an empty line never does.
  const reaches = (values: number[], from: number, to: number) =>
    values.some(value => value >= from) && values.some(value => value <= to)
  return reaches(lngs, west, east) && reaches(lats, south, north)
}

/** Degrees that a pixel and a half of this zoom cover. */
const tolerance = (zoom: number) => (1.5 * 360) / 256 / 2 ** zoom

function areaFeature(polygons: Ring[][], zoom: number, properties: object) {
  return polygons.flatMap(rings => {
    // A ring that simplifyRing gives up comes back as undefined. The tolerance halves with each
    // zoom, from about 2.1 degrees at zoom 0 to about 0.0005 at zoom 12, so small rings appear as
    // the user comes nearer.
    const [shore, ...islands] = rings.map(ring => simplifyRing(ring, tolerance(zoom)))
    // Without its shore the whole polygon is dropped, islands included, since the first ring has
    // to be the outer one.
    if (!shore) return []
    const coordinates = [shore, ...islands.filter(island => island !== undefined)]
    return [{ type: 'Feature', geometry: { type: 'Polygon', coordinates }, properties }]
  })
}

/**
 * Takes the zoom first and returns a function for flatMap, which makes nothing of lakes whose
 * shore is gone. An area of 2.5 km² is sent as 2500000 m² as well.
 */
const lakeFeature = (zoom: number) => (lake: Lake) =>
  areaFeature([lake.rings], zoom, {
    ...waterProperties(lake, 'area'),
    area_km2: lake.areaKm2,
    area_m2: Math.round(lake.areaKm2 * 1e6),
    length_m: 0,
  })

/**
 * A list of one, to fit flatMap as lakes do. Area is 0 here and length is 0 for lakes, so both
 * kinds carry the same property names.
 */
const riverFeature = (zoom: number) => (river: River) => [
  {
    type: 'Feature',
    geometry: { type: 'LineString', coordinates: simplifyLine(river.line, tolerance(zoom)) },
    properties: { ...waterProperties(river, 'line'), area_km2: 0, area_m2: 0, length_m: river.lengthM },
  },
]

/**
 * The fields that lakes and rivers share; the callers add area and length. The id is sent both as
 * it is and as text.
 */
function waterProperties(water: Lake | River, geomClass: 'area' | 'line') {
  const { id, name, kind, center } = water
  return {
    id,
    water_id: String(id),
    name,
    osm_id: null,
    geom_class: geomClass,
    water_type: kind,
    center_lat: center.lat,
    center_lon: center.lng,
    catch_record: activityAt(water),
    selected: false,
  }
}

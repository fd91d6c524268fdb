import { simplifyLine, simplifyRing } from '../world/geography/simplify'
import { activityAt, type Lake, type River } from '../world/geography/waters'

type Ring = [lng: number, lat: number][]

/** Degrees that a pixel and a half of this zoom cover. */
const tolerance = (zoom: number) => (1.5 * 360) / 256 / 2 ** zoom

/** Polygons that are too small to see at this zoom are left out. */
export function areaFeature(polygons: Ring[][], zoom: number, properties: object) {
  return polygons.flatMap(rings => {
    const [shore, ...islands] = rings.map(ring => simplifyRing(ring, tolerance(zoom)))
    if (!shore) return []
    const coordinates = [shore, ...islands.filter(island => island !== undefined)]
    return [{ type: 'Feature', geometry: { type: 'Polygon', coordinates }, properties }]
  })
}

export const lakeFeature = (zoom: number) => (lake: Lake) =>
  areaFeature([lake.rings], zoom, {
    ...waterProperties(lake, 'area'),
    area_km2: lake.areaKm2,
    area_m2: Math.round(lake.areaKm2 * 1e6),
    length_m: 0,
  })

export const riverFeature = (zoom: number) => (river: River) => [
  {
    type: 'Feature',
    geometry: { type: 'LineString', coordinates: simplifyLine(river.line, tolerance(zoom)) },
    properties: { ...waterProperties(river, 'line'), area_km2: 0, area_m2: 0, length_m: river.lengthM },
  },
]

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

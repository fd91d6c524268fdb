import { LRUCache } from 'lru-cache'
import type { Box } from '../../src/base/coordinates'
import { simplifyLine } from '../../src/shared/lines'
import { riverBanks } from '../world/geography/riverBanks'
import { simplifyRing } from '../world/geography/simplifyRing'
import { type Lake, type River, riverAreas } from '../world/geography/waters'

type Ring = [lng: number, lat: number][]

/** Degrees that half a pixel of this zoom covers: the shapes lie over the same waters of the base map. */
export const tolerance = (zoom: number) => (0.5 * 360) / 256 / 2 ** zoom

/** Polygons that are too small to see at this zoom are left out. */
export function areaFeature(polygons: Ring[][], zoom: number, properties: object) {
  return polygons
    .flatMap(rings => simplified(rings, zoom))
    .map(coordinates => ({ type: 'Feature', geometry: { type: 'Polygon', coordinates }, properties }))
}

function simplified(rings: Ring[], zoom: number): Ring[][] {
  const [shore, ...islands] = rings.map(ring => simplifyRing(ring, tolerance(zoom)))
  return shore ? [[shore, ...islands.filter(island => island !== undefined)]] : []
}

interface WaterView {
  zoom: number
  catches: number
  /** Else nothing says where its middle is. */
  hasSign: boolean
}

const noSign = { center_lat: null, center_lon: null }

export const lakeFeature = (lake: Lake, { zoom, catches, hasSign }: WaterView) =>
  areaFeature([lake.rings], zoom, {
    ...waterProperties(lake, 'area', catches),
    ...(!hasSign && noSign),
    area_km2: lake.areaKm2,
    area_m2: Math.round(lake.areaKm2 * 1e6),
    length_m: 0,
  })

/** From this zoom on great rivers are wider than a line. */
const banksShow = 10

interface RiverView extends WaterView {
  box: Box
}

/** A line, or from near by the area between both banks, as far as it lies in the box. */
export function riverFeature(river: River, { zoom, box, catches, hasSign }: RiverView): object[] {
  const properties = {
    ...waterProperties(river, 'line', catches),
    ...(!hasSign && noSign),
    area_km2: 0,
    area_m2: 0,
    length_m: river.lengthM,
  }
  if (zoom < banksShow) {
    const coordinates = simplifyLine(river.line, tolerance(zoom))
    return [{ type: 'Feature', geometry: { type: 'LineString', coordinates }, properties }]
  }
  const coordinates = areas
    .memo(river)
    .filter(([shore]) => crosses(shore!, box))
    .flatMap(rings => simplified(rings, zoom))
  return coordinates.length > 0
    ? [{ type: 'Feature', geometry: { type: 'MultiPolygon', coordinates }, properties }]
    : []
}

/** Steps of a river's banks in one area: a hundred kilometres. */
const piece = 340

/** Those of the rivers looked at last, by their points: all of them would take a hundred megabytes. */
const areas = new LRUCache<River, Ring[][]>({
  maxSize: 300_000,
  sizeCalculation: polygons => polygons.flat().reduce((sum, { length }) => sum + length, 1),
  memoMethod: river => [
    ...riverAreas.filter(({ name }) => name === river.name).map(({ rings }) => rings),
    ...riverBanks(river, piece).map(ring => [ring]),
  ],
})

/** Whether the line's own box and the other one meet. */
export function crosses(line: Ring, { west, south, east, north }: Box): boolean {
  const lngs = line.map(([lng]) => lng)
  const lats = line.map(([, lat]) => lat)
  const reaches = (values: number[], from: number, to: number) =>
    values.some(value => value >= from) && values.some(value => value <= to)
  return reaches(lngs, west, east) && reaches(lats, south, north)
}

/** @param catches of the last days; each is a visit as well */
function waterProperties(water: Lake | River, geomClass: 'area' | 'line', catches: number) {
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
    catch_record: { catchNum: catches, catch30day: catches > 0, check30day: catches > 0 },
    selected: false,
  }
}

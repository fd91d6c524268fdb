import type { Feature, Geometry } from 'geojson'
import { positionUnder, type Wgs84, wgs84 } from '../../base/coordinates'
import {
  flat,
  listOf,
  map,
  named,
  oneOf,
  optional,
  orElse,
  type Reader,
  record,
  text,
  wholeMap,
  wholeNumber,
  yesNo,
} from '../../base/readers'

/** A river as a line, a lake as an area. */
export interface WaterFeature {
  id: string
  name: string
  geomClass: 'line' | 'area'
  /** Where its marker stands; missing when the server gives none. */
  center?: Wgs84
  /** What anglers lately did there. */
  catchRecord: CatchRecord
  /** Missing when the server sent only where the water lies. */
  geometry?: Geometry
  address?: string
}

interface CatchRecord {
  catchNum: number
  /** In the last thirty days: a catch, a visit. */
  catch30day: boolean
  check30day: boolean
}

const readCatchRecord = record({
  catchNum: orElse(wholeNumber, 0),
  catch30day: orElse(yesNo, false),
  check30day: orElse(yesNo, false),
})
const noCatches: CatchRecord = { catchNum: 0, catch30day: false, check30day: false }

const readGeomClass = map(text, name => oneOf('line', 'area')(name.toLowerCase()))
const shapes = ['Point', 'LineString', 'MultiLineString', 'Polygon', 'MultiPolygon'] as const
export const readGeometry = map(
  record({ type: oneOf(...shapes), coordinates: listOf(value => value, wholeMap) }),
  shape => (shape.coordinates.length > 0 ? (shape as Geometry) : undefined),
)

const readProperties = (asked: WaterFeature['geomClass']): Reader<Omit<WaterFeature, 'geometry'>> =>
  record({
    id: named(['water_id', 'id'], text),
    name: orElse(named(['name', 'water_name', 'waterName', 'title'], text), ''),
    geomClass: orElse(named(['geom_class', 'geomClass'], readGeomClass), asked),
    address: optional(text),
    center: optional(flat(positionUnder(wgs84, 'center_lat', 'center_lon'))),
    catchRecord: orElse(named('catch_record', readCatchRecord), noCatches),
  })

/** The server answers with shapes, or with a plain list that says only where the waters lie. */
export function readWaterAnswer(asked: WaterFeature['geomClass']): Reader<WaterFeature[]> {
  const properties = readProperties(asked)
  const feature = map(
    record({ properties, geometry: optional(readGeometry) }),
    ({ properties: water, geometry }): WaterFeature => ({ ...water, geometry }),
  )
  const collection = map(record({ features: listOf(feature, wholeMap) }), ({ features }) => features)
  const list = map(record({ data: listOf<WaterFeature>(properties) }), ({ data }) => data)
  return value => {
    const waters = collection(value) ?? list(value)
    return waters && unique(waters)
  }
}

const unique = (waters: WaterFeature[]) => [...new Map(waters.map(water => [water.id, water])).values()]

/** All in one record, since the map's layers cannot read nested ones. */
function drawnProperties({ id, name, catchRecord }: WaterFeature, selected: boolean) {
  return { id, name, selected, ...catchRecord }
}

export const waterShape = (water: WaterFeature, selected: boolean): Feature[] =>
  water.geometry && water.geometry.type !== 'Point'
    ? [{ type: 'Feature', geometry: water.geometry, properties: drawnProperties(water, selected) }]
    : []

/** Where something was caught lately the marker shows the kind of water, elsewhere it is a small dot. */
export function waterMarker(water: WaterFeature, selected: boolean): Feature[] {
  const { center, geomClass, catchRecord } = water
  if (!center) return []
  const { catchNum, catch30day, check30day } = catchRecord
  const isActive = catchNum > 0 || catch30day || check30day
  const displayIcon = isActive ? (geomClass === 'area' ? 'shuiku' : 'heliu') : 'syXiao'
  const geometry = { type: 'Point' as const, coordinates: [center.lng, center.lat] }
  return [{ type: 'Feature', geometry, properties: { ...drawnProperties(water, selected), displayIcon } }]
}

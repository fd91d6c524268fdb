import type { LineString, Point, Polygon } from 'geojson'
import { positionsIn } from '../base/coordinates'
import { meanOf } from '../base/numbers'
import {
  anyRecord,
  anyText,
  isTrue,
  type LooseRecord,
  listOf,
  number,
  oneOf,
  optional,
  orElse,
  type Reader,
  text,
} from '../base/readers'
import { photoList, type ReadBy, syncedForm } from '../store/SyncedList'

const objectTypes = ['marker', 'measure_distance', 'measure_area'] as const
export type MapObjectType = (typeof objectTypes)[number]

/** A kind that only a newer version knows is shown as a line. */
const objectType: Reader<MapObjectType> = value =>
  value === undefined || value === null ? 'marker' : (oneOf(...objectTypes)(value) ?? 'measure_distance')

const degrees = orElse(number, 0)
const loose = orElse(anyRecord, {})
const texts = orElse(listOf(anyText), [])

export const mapObjectForm = syncedForm({
  objectType,
  /** GeoJSON in WGS-84: a marker's point, a distance's line, an area's polygon. */
  geometry: loose,
  centroidLat: degrees,
  centroidLon: degrees,
  bboxMinLat: degrees,
  bboxMinLon: degrees,
  bboxMaxLat: degrees,
  bboxMaxLon: degrees,
  title: orElse(anyText, ''),
  description: orElse(anyText, ''),
  folderId: optional(text),
  tagIds: texts,
  /** How it looks on the map. Markers and measurements have keys of their own; unknown ones stay. */
  style: loose,
  metrics: loose,
  /** Web addresses of photos, and "local://" references to those that still have to go up. */
  attachments: photoList,
  sourceType: orElse(oneOf('manual', 'import', 'legacy'), 'manual'),
  isPinned: isTrue,
  isArchived: isTrue,
})

/** A marker, a distance or an area of the user's own. */
export type MapObject = ReadBy<typeof mapObjectForm>

/** Values for the fields of a new object that has nothing to say there. */
export const usualFields = {
  description: '',
  tagIds: [],
  metrics: {},
  attachments: [],
  sourceType: 'manual',
  isPinned: false,
  isArchived: false,
} satisfies Partial<MapObject>

export const { read: readMapObject, write: writeMapObject } = mapObjectForm

export type Drawn = Point | LineString | Polygon

/** The fields that say where an object lies: its shape, the middle of that and the box around it. */
export function placedAt(geometry: Drawn) {
  const shape: LooseRecord = { ...geometry }
  const points = positionsIn(geometry.coordinates)
  const lats = points.map(({ lat }) => lat)
  const lngs = points.map(({ lng }) => lng)
  const none = points.length === 0
  return {
    geometry: shape,
    centroidLat: none ? 0 : meanOf(lats),
    centroidLon: none ? 0 : meanOf(lngs),
    bboxMinLat: none ? 0 : Math.min(...lats),
    bboxMinLon: none ? 0 : Math.min(...lngs),
    bboxMaxLat: none ? 0 : Math.max(...lats),
    bboxMaxLon: none ? 0 : Math.max(...lngs),
  }
}

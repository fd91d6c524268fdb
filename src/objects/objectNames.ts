/*
 * Names a map object by its trimmed title, or by its type's label when that is blank.
 */
import type { MapObject, MapObjectType } from './mapObject'

export const objectKindLabel: Record<MapObjectType, string> = {
  marker: '标记',
  measure_distance: '测距',
  measure_area: '测面积',
}

export const objectName = ({ title, objectType }: MapObject) => title.trim() || objectKindLabel[objectType]

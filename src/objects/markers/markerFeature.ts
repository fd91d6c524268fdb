import type { Feature } from 'geojson'
import { wgs84 } from '../../base/coordinates'
import { clamp } from '../../base/numbers'
import { map, number, orElse, record } from '../../base/readers'
import type { MapObject } from '../mapObject'
import { readOnce } from '../storedStyle'
import { usualSize } from './markerLayers'
import { markerDotName, markerPictureName, pinSize } from './markerPicture'
import { type MarkerStyle, markerDisplayOf, markerStyleFromJson } from './markerStyle'

export const positionOf = ({ centroidLat, centroidLon }: DrawnMarker) => wgs84(centroidLat, centroidLon)

const limited = map(number, factor => clamp(factor, 0.1, 2))
const ownFactor = record({ longPressMapScaleFactor: orElse(limited, 0) })

/** Markers that were made on the map are drawn smaller than those that came from elsewhere. */
export const madeOnMap = 0.6

/** How large a marker is drawn, compared to a pin of the usual size. */
function scaleOnMap({ style, sourceType }: DrawnMarker): number {
  const { longPressMapScaleFactor } = ownFactor(style)!
  const factor = longPressMapScaleFactor || (sourceType === 'manual' ? madeOnMap : 1)
  return clamp(markerStyleFromJson(style).scale * factor, 0.1, 2)
}

/** From the place to the name, in ems of the name: enough to clear the pin on the side where the name stands. */
function labelGap({ labelPosition, labelFontSize }: MarkerStyle, scale: number): number {
  const size = pinSize * usualSize * scale
  const pixels = { top: size + 1, bottom: 2, left: 0.4 * size + 2, right: 0.4 * size + 2 }
  return pixels[labelPosition] / labelFontSize
}

/** What of a marker is seen on the map. */
export type DrawnMarker = Pick<
  MapObject,
  'id' | 'title' | 'style' | 'sourceType' | 'centroidLat' | 'centroidLon'
>

/** Read once for each marker: thousands are drawn anew when one of them changes. */
export const markerFeature = readOnce((marker: DrawnMarker): Feature => {
  const style = markerStyleFromJson(marker.style)
  const scale = scaleOnMap(marker)
  return {
    type: 'Feature',
    geometry: { type: 'Point', coordinates: [marker.centroidLon, marker.centroidLat] },
    properties: {
      objectId: marker.id,
      title: markerDisplayOf(marker.style).showNameLabel ? marker.title : '',
      picture: markerPictureName(style),
      dot: markerDotName(style),
      scale,
      labelPosition: style.labelPosition,
      labelGap: labelGap(style, scale),
      labelFontSize: style.labelFontSize,
    },
  }
})

import { mapLayers } from './mapLayer'
import { em, get, getOr, ifElse, is, isArea, writing } from './styleParts'

/** Areas, lines and markers of the small map that pages embed. */
export const embeddedMapLayers = mapLayers('page', {
  'polygon-fill-layer': {
    type: 'fill',
    source: 'polygons-source',
    paint: { 'fill-color': '#2D75E3', 'fill-opacity': getOr('fillOpacity', 0) },
    filter: isArea,
  },
  'polygon-line-layer': {
    type: 'line',
    source: 'polygons-source',
    paint: { 'line-color': '#2D75E3', 'line-width': 2 },
  },
  'markers-layer': {
    type: 'symbol',
    source: 'markers-source',
    layout: {
      'icon-image': get('icon'),
      'icon-size': getOr('iconSize', 1),
      'icon-anchor': getOr('iconAnchor', 'center'),
      'icon-allow-overlap': true,
      'text-field': getOr('title', ''),
      'text-size': 12,
      'text-anchor': 'top',
      'text-offset': ifElse(is('iconAnchor', 'bottom'), em(0, 0.2), em(0, 1.2)),
      'text-allow-overlap': false,
      'text-optional': true,
    },
    paint: writing('#333333', 1.5),
  },
})

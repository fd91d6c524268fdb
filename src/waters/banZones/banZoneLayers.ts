import { mapLayers } from '../../map/mapLayer'
import { em, get, nameBelow, writing } from '../../map/styleParts'

const source = 'ban-zone-source'

const areas = mapLayers('banZones', {
  'ban-zone-fill': {
    type: 'fill',
    source,
    zoom: [6, 22],
    paint: { 'fill-color': get('fillColor'), 'fill-opacity': 0.2, 'fill-antialias': false },
  },
  'ban-zone-border': {
    type: 'line',
    source,
    zoom: [6, 22],
    paint: { 'line-color': get('borderColor'), 'line-width': 2, 'line-opacity': 0.85 },
  },
})

/** Not hidden by the sign of a water within the zone. */
const signs = mapLayers('banSigns', {
  'ban-zone-label': {
    type: 'symbol',
    source,
    zoom: [10, 22],
    layout: {
      'icon-image': 'jindiao1',
      'icon-size': 0.8,
      'icon-allow-overlap': false,
      'icon-anchor': 'center',
      // On a map of a larger region the names would cover those of towns, bays and islands.
      'text-field': ['step', ['zoom'], '', 13, get('name')],
      'text-offset': em(0, 0.8),
      ...nameBelow,
    },
    paint: writing('#D32F2F'),
  },
})

export const banZoneLayers = [...areas, ...signs]

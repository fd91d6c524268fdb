import { mapLayers } from '../../map/mapLayer'
import { em, get, ifElse, is, nameBelow, writing } from '../../map/styleParts'
import { pointIcon } from '../onMap/pointIcons'

const source = 'ban-zone-source'

const stripes = `data:image/svg+xml,${encodeURIComponent(
  `<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 32 32" width="32" height="32">
    <path d="M-2 18 18 -2M14 34 34 14" stroke="#E53935" stroke-width="2" opacity="0.6"/>
  </svg>`,
)}`

export const banZonePicture = (name: string) => (name === 'banStripes' ? stripes : pointIcon(name))

/** Out of season a zone is pale: where it looks closed, it is. */
const whenClosed = (then: number, otherwise: number) => ifElse(is('isCurrentlyBanned', true), then, otherwise)

const areas = mapLayers('banZones', {
  'ban-zone-fill': {
    type: 'fill',
    source,
    zoom: [6, 22],
    paint: { 'fill-color': get('fillColor'), 'fill-opacity': whenClosed(0.2, 0.05), 'fill-antialias': false },
  },
  // In the middle of a large lake neither border nor sign is in view, and the colour alone is lost on dark water.
  'ban-zone-stripes': {
    type: 'fill',
    source,
    zoom: [10, 22],
    filter: is('isCurrentlyBanned', true),
    paint: { 'fill-pattern': 'banStripes', 'fill-antialias': false },
  },
  'ban-zone-border': {
    type: 'line',
    source,
    zoom: [6, 22],
    // Closed drinking water is filled in blue, as a lake is, and one sees by its edge that it is closed.
    paint: {
      'line-color': ifElse(is('isCurrentlyBanned', true), '#D32F2F', get('borderColor')),
      'line-width': 2,
      'line-opacity': whenClosed(0.85, 0.35),
    },
  },
})

/** Not hidden by the sign of a water within the zone. */
const signs = mapLayers('banSigns', {
  'ban-zone-label': {
    type: 'symbol',
    source,
    // Before that they would cover the names of towns.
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
    paint: { ...writing('#D32F2F'), 'icon-opacity': whenClosed(1, 0.5), 'text-opacity': whenClosed(1, 0.6) },
  },
})

export const banZoneLayers = [...areas, ...signs]

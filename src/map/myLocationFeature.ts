import type { Feature } from 'geojson'
import type { Gcj02 } from '../base/coordinates'
import { mapLayers } from './mapLayer'
import facingIcon from './myLocation.svg'
import dotIcon from './myLocationDot.svg'
import { byZoom, get } from './styleParts'

export const myLocationLayers = mapLayers('location', {
  'location-marker': {
    type: 'symbol',
    source: 'location-source',
    layout: {
      'icon-image': get('icon'),
      'icon-rotate': get('bearing'),
      'icon-rotation-alignment': 'viewport',
      'icon-allow-overlap': true,
      'icon-ignore-placement': true,
      // On a map of a large region it would cover the name of the user's town.
      'icon-size': byZoom(8, 0.5, 13, 1.2),
      'icon-anchor': 'center',
    },
  },
})

/** The user's own place. Without a known heading it points nowhere. */
export function myLocationFeature({ lat, lng }: Gcj02, heading?: number, accuracy = 0): Feature {
  return {
    type: 'Feature',
    properties: {
      icon: heading === undefined ? 'location_dot' : 'location_icon',
      bearing: heading ?? 0,
      accuracy,
    },
    geometry: { type: 'Point', coordinates: [lng, lat] },
  }
}

const pictures: Record<string, string> = { location_icon: facingIcon, location_dot: dotIcon }
export const myLocationPicture = (name: string): string | undefined => pictures[name]

import type { Feature } from 'geojson'
import type { Gcj02 } from '../base/coordinates'
import { metresPerDegree, radians } from '../shared/distance'
import { mapLayers } from './mapLayer'
import facingIcon from './myLocation.svg'
import beforeIcon from './myLocationBefore.svg'
import dotIcon from './myLocationDot.svg'
import { byZoom, get, isArea, isPoint } from './styleParts'

const blue = '#2d7ff9'

export const myLocationLayers = mapLayers('location', {
  'location-accuracy': {
    type: 'fill',
    source: 'location-source',
    paint: { 'fill-color': blue, 'fill-opacity': 0.16, 'fill-outline-color': blue },
    filter: isArea,
  },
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
    filter: isPoint,
  },
})

/** The user's own place. Without a known heading it points nowhere. */
export const myLocationFeature = (place: Gcj02, heading?: number): Feature =>
  signAt(place, heading === undefined ? 'location_dot' : 'location_icon', heading)

/** Where the phone has last said that the user is. */
export const lastLocationFeature = (place: Gcj02) => signAt(place, 'location_before')

const signAt = ({ lat, lng }: Gcj02, icon: string, bearing = 0): Feature => ({
  type: 'Feature',
  properties: { icon, bearing },
  geometry: { type: 'Point', coordinates: [lng, lat] },
})

/** All places where the user may be, within so many metres of the measured one. */
export function accuracyFeature({ lat, lng }: Gcj02, metres: number): Feature {
  const corners = 60
  const ring = Array.from({ length: corners + 1 }, (_, corner) => {
    const angle = ((corner % corners) / corners) * 2 * Math.PI
    const reach = metres / metresPerDegree
    return [lng + (reach * Math.sin(angle)) / Math.cos(radians(lat)), lat + reach * Math.cos(angle)]
  })
  return { type: 'Feature', properties: {}, geometry: { type: 'Polygon', coordinates: [ring] } }
}

const pictures: Record<string, string> = {
  location_icon: facingIcon,
  location_dot: dotIcon,
  location_before: beforeIcon,
}
export const myLocationPicture = (name: string): string | undefined => pictures[name]

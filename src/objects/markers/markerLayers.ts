import { mapLayers } from '../../map/mapLayer'
import { get, givesWay, type LayerStyle, stays, writing, zoomRanges } from '../../map/styleParts'

const pin = (size: number): LayerStyle => ({
  type: 'symbol',
  layout: {
    'icon-image': get('picture'),
    'icon-size': ['*', size, get('scale')],
    'icon-anchor': 'bottom',
    ...givesWay,
  },
})

const named = (style: LayerStyle): LayerStyle => ({
  ...style,
  layout: {
    ...style.layout,
    'text-field': get('title'),
    'text-size': get('labelFontSize'),
    'text-anchor': get('labelAnchor'),
    'text-offset': get('labelOffset'),
    'text-max-width': 10,
    'text-allow-overlap': false,
    'text-optional': true,
  },
  paint: writing('#2E3340'),
})

/** How large a pin is drawn from near by; the one that the user has chosen is larger. */
export const usualSize = 1.2
const chosenSize = 1.35

const source = 'user-objects-source'

/** Markers that the user keeps. */
export const markerLayers = mapLayers('objects', {
  'user-objects-dot-layer': {
    type: 'symbol',
    source,
    zoom: [zoomRanges.small[0], zoomRanges.near[1]],
    layout: { 'icon-image': get('dot'), ...stays },
  },
  'user-objects-point-small-layer': { ...pin(0.7), source, zoom: zoomRanges.small },
  'user-objects-point-layer': { ...named(pin(usualSize)), source, zoom: zoomRanges.near },
  'user-objects-chosen-layer': {
    ...named(pin(chosenSize)),
    source: 'user-objects-chosen-source',
  },
})

import type { ExpressionSpecification } from 'maplibre-gl'
import { mapLayers } from '../../map/mapLayer'
import {
  byValue,
  byZoom,
  em,
  get,
  givesWay,
  type LayerStyle,
  stays,
  writing,
  zoomRanges,
} from '../../map/styleParts'

const pin = (size: number): LayerStyle => ({
  type: 'symbol',
  layout: {
    'icon-image': get('picture'),
    'icon-size': ['*', size, get('scale')],
    'icon-anchor': 'bottom',
    ...givesWay,
  },
})

/** Moves the name by its `labelGap`, so many times to the right and down. A feature can hold no pair of numbers. */
const away = (x: number, y: number) =>
  [
    'interpolate',
    ['linear'],
    get('labelGap'),
    0,
    em(0, 0),
    100,
    em(100 * x, 100 * y),
  ] as ExpressionSpecification

const named = (style: LayerStyle): LayerStyle => ({
  ...style,
  layout: {
    ...style.layout,
    'text-field': get('title'),
    'text-size': get('labelFontSize'),
    'text-anchor': byValue('labelPosition', 'top', 'bottom', 'left', 'right', 'right', 'left', 'top'),
    'text-offset': byValue(
      'labelPosition',
      'top',
      away(0, -1),
      'left',
      away(-1, -1.3),
      'right',
      away(1, -1.3),
      away(0, 1),
    ),
    'text-max-width': 10,
    'text-allow-overlap': false,
    'text-optional': true,
  },
  paint: writing('#2E3340'),
})

/** So much larger than its picture is a pin of scale 1 on a near map; the chosen one is larger still. */
export const usualSize = 1.2
const chosenSize = 1.35

const source = 'user-objects-source'

const keptLayers = mapLayers('objects', {
  'user-objects-dot-layer': {
    type: 'symbol',
    source,
    zoom: [zoomRanges.small[0], zoomRanges.near[1]],
    // Its lower edge lies on the place, as the pin's does, so that the pin hides it.
    layout: {
      ...stays,
      'icon-image': get('dot'),
      'icon-anchor': 'bottom',
      'icon-size': byZoom(7, 0.5, 12, 1),
    },
  },
  'user-objects-point-small-layer': { ...pin(0.7), source, zoom: zoomRanges.small },
  'user-objects-point-layer': { ...named(pin(usualSize)), source, zoom: zoomRanges.near },
})

const chosenLayers = mapLayers('chosenObject', {
  'user-objects-chosen-layer': {
    ...named(pin(chosenSize)),
    source: 'user-objects-chosen-source',
  },
})

/** Markers that the user keeps. */
export const markerLayers = [...keptLayers, ...chosenLayers]

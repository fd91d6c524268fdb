import { mapLayers } from '../../map/mapLayer'
import {
  byValue,
  get,
  is,
  isArea,
  isLine,
  isPoint,
  orElse,
  round,
  when,
  writing,
  zoomRanges,
} from '../../map/styleParts'

const source = 'user-objects-source'
const fittingAnchor = byValue('labelPosition', 'top', 'bottom', 'left', 'right', 'right', 'left', 'top')

/** Markers and areas that the user keeps. */
export const markerLayers = mapLayers('objects', {
  'user-objects-fill-layer': {
    type: 'fill',
    source,
    paint: { 'fill-color': orElse('fillColor', '#3E8BFF'), 'fill-opacity': 0.14 },
    filter: isArea,
  },
  'user-objects-line-layer': {
    type: 'line',
    source,
    layout: round,
    paint: {
      'line-color': orElse('strokeColor', '#3E8BFF'),
      'line-width': orElse('strokeWidth', 2.5),
      'line-opacity': 0.92,
    },
    filter: isLine,
  },
  'user-objects-point-small-layer': {
    type: 'symbol',
    source,
    zoom: zoomRanges.small,
    layout: {
      'icon-image': get('displayIconSmall'),
      'icon-size': ['*', 0.85, orElse('markerScale', 1)],
      'icon-allow-overlap': true,
      'icon-anchor': 'bottom',
    },
    filter: isPoint,
  },
  'user-objects-point-layer': {
    type: 'symbol',
    source,
    zoom: zoomRanges.near,
    layout: {
      'icon-image': get('displayIcon'),
      'icon-size': ['*', when(is('active', true), 1.35, 1.2), orElse('markerScale', 1)],
      'icon-allow-overlap': true,
      'icon-anchor': 'bottom',
      'text-field': orElse('title', ''),
      'text-size': orElse('labelFontSize', 12),
      'text-anchor': orElse('labelAnchor', fittingAnchor),
      'text-offset': orElse('labelOffset', ['literal', [0, 0.1]]),
      'text-max-width': 10,
      'text-allow-overlap': false,
      'text-optional': true,
    },
    paint: writing('#2E3340'),
    filter: isPoint,
  },
})

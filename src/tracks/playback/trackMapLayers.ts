/*
 * Declares a single line layer, fed by `track-line-source`, which draws the track in nearly opaque
 * teal.
 */
import { mapLayers } from '../../map/mapLayer'
import { round } from '../../map/styleParts'

export const trackMapLayers = mapLayers('page', {
  'track-line-layer': {
    type: 'line',
    source: 'track-line-source',
    layout: round,
    paint: { 'line-color': '#19B7A7', 'line-opacity': 0.92, 'line-width': 5.8 },
  },
})

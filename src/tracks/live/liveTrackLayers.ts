import { mapLayers } from '../../map/mapLayer'
import { is, isLine, type LayerStyle, round } from '../../map/styleParts'

const line: LayerStyle = {
  type: 'line',
  layout: round,
  paint: { 'line-opacity': 0.96, 'line-color': '#19B7A7', 'line-width': 6, 'line-blur': 0.2 },
  filter: isLine,
}
const growing = { source: 'track-live-dynamic-source' }

/** The track that is being recorded: what is settled, its growing end, and where the user is. */
export const liveTrackLayers = mapLayers('recording', {
  'track-live-static-line-layer': { ...line, source: 'track-live-static-source' },
  'track-live-dynamic-line-layer': { ...line, ...growing },
  'track-live-point-layer': {
    type: 'circle',
    ...growing,
    paint: {
      'circle-radius': 5,
      'circle-color': '#19B7A7',
      'circle-stroke-width': 2,
      'circle-stroke-color': '#FFFFFF',
    },
    filter: is('kind', 'current'),
  },
})

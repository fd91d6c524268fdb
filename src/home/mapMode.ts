import type { LayerGroup } from '../map/mapLayer'
import type { MapMode, MapOverlay, MapWork } from '../map/mapOverlay'

export const workOn = (overlays: readonly MapOverlay[]): MapWork | undefined =>
  overlays.map(({ work }) => work).find(Boolean)

/** What would only be in the way. */
const resting: Record<MapMode, readonly LayerGroup[]> = {
  browsing: [],
  measuring: ['waters', 'points'],
  recording: ['waters', 'points', 'objects'],
  history: ['waters'],
}

/** Its layers as they lie on the map in this mode. */
export const layersIn = (mode: MapMode, { layers }: MapOverlay) =>
  layers.filter(({ group }) => !resting[mode].includes(group))

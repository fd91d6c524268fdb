import type { LayerGroup } from '../map/mapLayer'
import type { MapMode, MapOverlay, MapWork } from '../map/mapOverlay'

export const workOn = (overlays: readonly MapOverlay[]): MapWork | undefined =>
  overlays.map(({ work }) => work).find(Boolean)

const waters = ['waters', 'waterSigns'] as const

/** The layers that each mode hides, since they would be in the way. */
const resting: Record<MapMode, readonly LayerGroup[]> = {
  browsing: [],
  measuring: [...waters, 'points'],
  recording: [...waters, 'points', 'objects'],
  history: waters,
}

/** Those layers of an overlay that show in this mode. */
export const layersIn = (mode: MapMode, { layers }: MapOverlay) =>
  layers.filter(({ group }) => !resting[mode].includes(group))

import type { MapRenderer } from '../map/MapRenderer'
import type { LayerGroup } from '../map/mapLayer'
import type { MapMode, MapOverlay, MapWork } from '../map/mapOverlay'
import type { MapTap } from '../map/mapReports'

export const workOn = (overlays: readonly MapOverlay[]): MapWork | undefined =>
  overlays.map(({ work }) => work).find(Boolean)

const waters = ['waters', 'waterSigns'] as const

/** The layers that each mode hides, since they would be in the way. */
const resting: Record<MapMode, readonly LayerGroup[]> = {
  browsing: [],
  measuring: [...waters, 'points'],
  // The user's own markers stay: he makes some on his way, and goes back to others.
  recording: [...waters, 'points'],
  history: waters,
}

/** Those layers of an overlay that show in this mode. */
export const layersIn = (mode: MapMode, { layers }: MapOverlay) =>
  layers.filter(({ group }) => !resting[mode].includes(group))

/** Offers a tap to what lies under the finger, from the top down, until one takes it. */
export function handOverTap(map: MapRenderer, overlays: readonly MapOverlay[], { point }: MapTap): boolean {
  const hits = map.hitsAt(point).map(hit => {
    const owner = overlays.find(overlay => overlay.layers.some(({ id }) => id === hit.layer))
    return { hit, owner, isLast: owner?.givesWay?.(hit) ?? false }
  })
  return hits
    .toSorted((a, b) => Number(a.isLast) - Number(b.isLast))
    .some(({ hit, owner }) => owner?.tapped?.(hit) ?? false)
}

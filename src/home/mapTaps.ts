import type { MapRenderer } from '../map/MapRenderer'
import type { MapOverlay } from '../map/mapOverlay'
import type { MapTap } from '../map/mapReports'

/** Offers a tap to what lies under the finger, from the top down, until one takes it. */
export function handOverTap(map: MapRenderer, overlays: readonly MapOverlay[], { point }: MapTap): boolean {
  return map.hitsAt(point).some(hit => {
    const owner = overlays.find(overlay => overlay.layers.some(({ id }) => id === hit.layer))
    return owner?.tapped?.(hit) ?? false
  })
}

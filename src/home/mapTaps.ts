import type { MapTap } from '../map/fingers'
import type { MapRenderer } from '../map/MapRenderer'
import type { MapOverlay } from '../map/mapOverlay'

/** Offers a tap to what lies under the finger, from the top down, until one takes it. */
export function handOverTap(map: MapRenderer, overlays: readonly MapOverlay[], { point }: MapTap): boolean {
  return map.hitsAt(point).some(hit => {
    const owner = overlays.find(overlay => overlay.layers.includes(hit.layer))
    return owner?.tapped?.(hit) ?? false
  })
}

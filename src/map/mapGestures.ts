import type { Map as Engine, MapMouseEvent } from 'maplibre-gl'
import type { MapRenderer } from './MapRenderer'
import type { MapTap } from './mapReports'

export interface GestureHandlers {
  onTap: (tap: MapTap) => void
  onLongPress: (tap: MapTap) => void
  /** Whether two quick taps are two taps, and do not zoom. */
  everyTapCounts: () => boolean
}

/** A second tap within this time zooms, and neither of the two counts as a tap on something. */
const doubleTapTime = 250

export function reportGestures(
  engine: Engine,
  map: MapRenderer,
  { onTap, onLongPress, everyTapCounts }: GestureHandlers,
) {
  let tapping: ReturnType<typeof setTimeout> | undefined
  const tapOf = ({ point, lngLat }: MapMouseEvent): MapTap => ({
    point: { x: point.x, y: point.y },
    position: { lat: lngLat.lat, lng: lngLat.lng, system: map.system },
  })
  const cancel = () => clearTimeout(tapping)
  let pressed = false
  /** Where every tap counts, a long press is a tap, too; it counts once the finger leaves the screen. */
  let aimed: MapTap | undefined
  engine.on('contextmenu', event => {
    pressed = true
    if (everyTapCounts()) aimed = tapOf(event)
    else onLongPress(tapOf(event))
  })
  engine.on('movestart', () => {
    aimed = undefined
  })
  const surface = engine.getCanvasContainer()
  for (const type of ['touchstart', 'touchend', 'touchcancel'] as const)
    surface.addEventListener(type, event => map.hold(event.touches.length > 0), { passive: true })
  // Lifting the finger after a long press is no tap, neither on the map nor on what has opened over it.
  surface.addEventListener('touchend', event => {
    if (pressed) event.preventDefault()
    pressed = false
    if (aimed) onTap(aimed)
    aimed = undefined
  })
  let tappedAt = Number.NEGATIVE_INFINITY
  engine.on('click', event => {
    cancel()
    if (everyTapCounts()) {
      forgetTap(engine)
      return onTap(tapOf(event))
    }
    const now = performance.now()
    if (now - tappedAt > doubleTapTime) tapping = setTimeout(onTap, doubleTapTime, tapOf(event))
    tappedAt = now
  })
  // The engine doesn't report the second click of a double tap, so its touch cancels the first.
  engine.on('touchstart', cancel)
  engine.on('remove', cancel)
}

/** The engine zooms when a finger moves soon after a tap. Where taps set points, it shall move the map instead. */
function forgetTap({ touchZoomRotate }: Engine) {
  if (!touchZoomRotate.isEnabled()) return
  touchZoomRotate.disable()
  touchZoomRotate.enable()
}

/** Where the phone's upper edge points. */
interface PhoneHeading {
  /** Degrees clockwise from north. */
  heading: number
  /** How many degrees it may be off; missing when the phone does not tell. */
  accuracy?: number
}

/** Gravity along the phone's axes in m/s²: x is positive when the right edge is up, y when the upper one is. */
export interface PhoneTilt {
  x: number
  y: number
}

/** Not in the browser's own types: the compass of iOS. */
type CompassEvent = DeviceOrientationEvent & { webkitCompassHeading?: number; webkitCompassAccuracy?: number }

/** Not in the browser's own types: iPhones tell nothing of how they are held until the user allows it. */
const askMotion = () =>
  (globalThis.DeviceMotionEvent as { requestPermission?: () => Promise<unknown> } | undefined)
    ?.requestPermission

/** They ask him only by a tap, so the one that opens a page calls this. */
export function askForMotion() {
  askMotion()
    ?.call(DeviceMotionEvent)
    .catch(() => undefined)
}

const headingEvents = ['deviceorientationabsolute', 'deviceorientation'] as const

/** Reports until the given function is called; `missing` when the phone has no compass. */
export function watchHeading(turned: (heading: PhoneHeading) => void, missing: () => void): () => void {
  if (!('DeviceOrientationEvent' in globalThis)) {
    missing()
    return () => {}
  }
  const listener = (event: Event) => {
    const { alpha, absolute, webkitCompassHeading, webkitCompassAccuracy } = event as CompassEvent
    if (webkitCompassHeading !== undefined) {
      turned({ heading: webkitCompassHeading, accuracy: webkitCompassAccuracy })
    } else if (alpha !== null && absolute) turned({ heading: (360 - alpha) % 360 })
    // A browser without the sensor says so with a single empty event.
    else if (alpha === null) missing()
  }
  for (const name of headingEvents) addEventListener(name, listener)
  return () => {
    for (const name of headingEvents) removeEventListener(name, listener)
  }
}

export function watchTilt(tilted: (tilt: PhoneTilt) => void): () => void {
  // iPhones tell where gravity pulls to, and all others where it is held against.
  const sign = askMotion() ? -1 : 1
  const listener = ({ accelerationIncludingGravity: gravity }: DeviceMotionEvent) => {
    if (typeof gravity?.x === 'number' && typeof gravity.y === 'number')
      tilted({ x: sign * gravity.x, y: sign * gravity.y })
  }
  addEventListener('devicemotion', listener)
  return () => removeEventListener('devicemotion', listener)
}

/**
 * Tells how far the phone is turned to the left, by quarters, beyond what its display turns along: 0, 90, 180 or 270
 * degrees. Held over a fish on the ground, it keeps the turn that it had.
 */
export function watchTurn(signal: AbortSignal): () => number {
  const byDisplay = () => (screen.orientation as ScreenOrientation | undefined)?.angle ?? 0
  let turn: number | undefined
  const stop = watchTilt(({ x, y }) => {
    const isFlat = Math.hypot(x, y) < 4.5
    if (!isFlat) turn = 90 * Math.round(Math.atan2(x, y) / (Math.PI / 2))
  })
  signal.addEventListener('abort', stop)
  return () => (turn === undefined ? 0 : (turn - byDisplay() + 720) % 360)
}

/** The packaged app is upright anyway; of browsers, those agree that show the app on the whole screen. */
export function stayUpright() {
  // Not in the browser's own types.
  const orientation = screen.orientation as { lock?: (to: string) => Promise<void> } | undefined
  orientation?.lock?.('portrait-primary').catch(() => undefined)
}

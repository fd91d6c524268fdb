/** Milliseconds within which a second tap belongs to the first. */
export const doubleTapTime = 350

/** Pixels within which it does. */
const near = 24
/** Sooner than this a browser clicks by itself, for a label on its field. */
const soonest = 20

interface Tap {
  target?: Element
  /** What was meant to be pressed. */
  control?: Element
}

/** Many people tap twice where once is enough: the second tap must not press what the first has opened. */
export function keepDoubleTapsFromNewThings() {
  let first: MouseEvent | undefined
  let tapped: Tap = {}
  const listener = (event: MouseEvent) => {
    const tap = tapOf(event)
    if (!first || !follows(event, first)) {
      first = event
      tapped = tap
    } else if (isCovered(tap, tapped) || (isNear(event, first) && isMoved(tap, tapped)))
      event.stopPropagation()
  }
  addEventListener('click', listener, { capture: true })
  addEventListener('dblclick', listener, { capture: true })
}

function tapOf({ target }: MouseEvent): Tap {
  if (!(target instanceof Element)) return {}
  return { target, control: target.closest('button, a, label, [role]') ?? undefined }
}

/** Some phones count the clicks of a double tap, others leave that to us. */
function follows(event: MouseEvent, first: MouseEvent): boolean {
  const pause = event.timeStamp - first.timeStamp
  return (
    event.detail > 1 ||
    (event.detail === 1 && pause > soonest && pause < doubleTapTime && isNear(event, first))
  )
}

const isNear = (event: MouseEvent, first: MouseEvent) =>
  Math.hypot(event.clientX - first.clientX, event.clientY - first.clientY) < near

/** A popup or another page has come over it, or something else stands in its place. */
const isCovered = ({ target }: Tap, { target: first }: Tap) =>
  Boolean(target?.closest('.adm-mask') || (first && (!first.isConnected || first.closest('[inert]'))))

/** Something new above it has moved it away from under the finger. */
const isMoved = ({ control }: Tap, { control: first }: Tap) =>
  first !== undefined && !(control && (first.contains(control) || control.contains(first)))

let last = { deed: '', time: Number.NEGATIVE_INFINITY }

/**
 * Whether the first half of a double tap has just done the same. On a busy phone the second comes before a question
 * has opened, which must not open twice, and a switch must not go back.
 */
export function isDoneTwice(deed: string): boolean {
  const time = performance.now()
  const isRepeated = deed === last.deed && time - last.time < doubleTapTime
  if (!isRepeated) last = { deed, time }
  return isRepeated
}

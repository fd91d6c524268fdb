/** Within so many milliseconds and pixels a second tap belongs to the first. */
const soon = 350
const near = 24
/** Sooner than this a browser clicks by itself, for a label on its field. */
const soonest = 20

interface Tap {
  target?: Element
  /** What was meant to be pressed. */
  control?: Element
}

/** Whoever taps twice means once: the second tap must not press what the first has brought up. */
export function keepDoubleTapsFromNewThings() {
  let first: MouseEvent | undefined
  let tapped: Tap = {}
  const listener = (event: MouseEvent) => {
    const tap = tapOf(event)
    if (!first || !follows(event, first)) {
      first = event
      tapped = tap
    } else if (tap.target?.closest('.adm-mask') || meetsSomethingNew(tap, tapped)) event.stopPropagation()
  }
  addEventListener('click', listener, { capture: true })
  addEventListener('dblclick', listener, { capture: true })
}

function tapOf({ target }: MouseEvent): Tap {
  if (!(target instanceof Element)) return {}
  return { target, control: target.closest('button, a, label, [role]') ?? undefined }
}

/** Not every phone counts the clicks of a double tap. */
function follows(event: MouseEvent, first: MouseEvent): boolean {
  const pause = event.timeStamp - first.timeStamp
  const distance = Math.hypot(event.clientX - first.clientX, event.clientY - first.clientY)
  return pause < soon && distance < near && (event.detail > 1 || (event.detail === 1 && pause > soonest))
}

/** Something else stands in its place, has pushed it away, or lies over it with another page. */
function meetsSomethingNew({ control }: Tap, { target, control: pressed }: Tap): boolean {
  if (target && (!target.isConnected || target.closest('[inert]'))) return true
  return pressed !== undefined && !(control && (pressed.contains(control) || control.contains(pressed)))
}

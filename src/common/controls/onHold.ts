import type { MouseEvent, PointerEvent, TouchEvent } from 'react'

const holdTime = 500

/** Whether the finger that is down has been held long enough. */
let held = false
let timer: ReturnType<typeof setTimeout> | undefined
const letGo = () => clearTimeout(timer)

/** For an element on which a finger is held, or the right mouse button pressed. */
export function onHold(run: () => void) {
  const hold = () => {
    letGo()
    if (!held) run()
    held = true
  }
  return {
    onPointerDown({ pointerType }: PointerEvent) {
      letGo()
      held = false
      if (pointerType !== 'mouse') timer = setTimeout(hold, holdTime)
    },
    onPointerUp: letGo,
    // The finger scrolls the page.
    onPointerCancel: letGo,
    // A right click. Some browsers also report a held finger as this.
    onContextMenu(event: MouseEvent) {
      event.preventDefault()
      hold()
    },
    /** Lifting that finger is no tap, neither on the element nor on what has opened over it. */
    onTouchEnd(event: TouchEvent) {
      if (held) event.preventDefault()
    },
  }
}

import { type PointerEvent, useRef } from 'react'

const holdMs = 140
const slack = 4

/**
 * A finger that taps, rests or moves sideways picks; one that moves up or down scrolls the page, and then
 * nothing is picked. `width` is that of the drawing, in whose units `pick` gets its places.
 */
export function usePicking(pick: (x: number) => void, width: number) {
  const finger = useRef<{ from: number; at: number; picking: boolean; hold?: ReturnType<typeof setTimeout> }>(
    undefined,
  )

  const placeOf = (event: PointerEvent<SVGSVGElement>) => {
    const box = event.currentTarget.getBoundingClientRect()
    return ((event.clientX - box.left) / box.width) * width
  }
  const begin = () => {
    if (!finger.current || finger.current.picking) return
    finger.current.picking = true
    pick(finger.current.at)
  }
  const end = () => {
    clearTimeout(finger.current?.hold)
    finger.current = undefined
  }

  return {
    onPointerDown(event: PointerEvent<SVGSVGElement>) {
      if (!event.isPrimary) return
      event.currentTarget.setPointerCapture(event.pointerId)
      const at = placeOf(event)
      finger.current = { from: at, at, picking: false, hold: setTimeout(begin, holdMs) }
    },
    onPointerMove(event: PointerEvent<SVGSVGElement>) {
      if (!finger.current || !event.isPrimary) return
      finger.current.at = placeOf(event)
      if (finger.current.picking) pick(finger.current.at)
      else if (Math.abs(finger.current.at - finger.current.from) > slack) begin()
    },
    onPointerUp() {
      begin()
      end()
    },
    onPointerCancel: end,
  }
}

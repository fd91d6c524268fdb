import type { TouchEvent } from 'react'

/** Pixels from the left edge within which the finger has to begin. */
const edge = 38
const farEnough = 24
/** Pixels per millisecond. */
const flick = 0.28

/** Where the one finger that is down has begun, if that was at the edge. */
let start: { x: number; y: number; at: number } | undefined

/** For a page on which a finger that comes in from the left edge leads back. */
export const edgeSwipe = (back: () => void) => ({
  onTouchStart({ touches, currentTarget, timeStamp }: TouchEvent) {
    const { clientX: x, clientY: y } = touches[0]!
    const atEdge = x - currentTarget.getBoundingClientRect().left <= edge
    start = touches.length === 1 && atEdge ? { x, y, at: timeStamp } : undefined
  },
  onTouchEnd({ changedTouches, timeStamp }: TouchEvent) {
    if (!start) return
    const { clientX, clientY } = changedTouches[0]!
    const right = clientX - start.x
    const aside = Math.abs(clientY - start.y)
    const speed = right / Math.max(1, timeStamp - start.at)
    start = undefined
    if (right > aside && (right >= farEnough || speed > flick)) back()
  },
  onTouchCancel() {
    start = undefined
  },
})

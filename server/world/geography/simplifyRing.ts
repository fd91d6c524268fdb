import { simplifyLine } from '../../../src/shared/lines'

type Position = [lng: number, lat: number]

/** A ring stays closed and keeps an inside; one that is too small to see is gone. */
export function simplifyRing(ring: Position[], tolerance: number): Position[] | undefined {
  const half = Math.floor(ring.length / 2)
  const simple = [
    ...simplifyLine(ring.slice(0, half + 1), tolerance),
    ...simplifyLine(ring.slice(half), tolerance).slice(1),
  ]
  return simple.length >= 4 ? simple : undefined
}

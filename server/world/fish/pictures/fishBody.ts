/*
 * Holds the measures that fins, marks and head share: edges gives the body's height at a share of
 * its length, and bodyPath follows it along the back and returns along the belly.
 */
import type { FishLook } from './fishLook'

export interface Point {
  x: number
  y: number
}

export const length = 520
export const left = 116
export const middle = 400

/** Upper and lower edge of the body at a share of its length. */
export function edges(look: FishLook, t: number): { top: number; bottom: number } {
  const { depth, peak = 0.4, belly = 0.5, snout = 0.55, mouthUp = 0, root = 0.09 } = look
  const before = Math.min(t / peak, 1)
  const behind = Math.max((t - peak) / (1 - peak), 0)
  const rising = (1 - (1 - before) ** 2) ** snout
  // Behind the peak the height eases down to the root: with a depth of 0.3 and the defaults, a
  // share of 0.7 gives 0.195, or 101.4 units.
  const falling = (1 + Math.cos(behind * Math.PI)) / 2
  const full = root + (depth - root) * falling
  const height = (t < peak ? depth * rising : full) * length
  const axis = middle - mouthUp * length * (1 - before) ** 2
  const share = 0.5 + (belly - 0.5) * falling
  return { top: axis - height * (1 - share), bottom: axis + height * share }
}

export const xOf = (t: number) => left + t * length
export const steps = (from: number, to: number, count: number) =>
  Array.from({ length: count + 1 }, (_, i) => from + ((to - from) * i) / count)

export const n = (value: number) => value.toFixed(1)
export const through = (points: Point[]) => points.map(({ x, y }) => `${n(x)} ${n(y)}`).join('L')

export function bodyPath(look: FishLook): string {
  const along = steps(0, 1, 60)
  const top = along.map(t => ({ x: xOf(t), y: edges(look, t).top }))
  // Reversed, so that the outline runs on from the tail instead of crossing itself.
  const bottom = along.map(t => ({ x: xOf(t), y: edges(look, t).bottom })).reverse()
  return `M${through([...top, ...bottom])}Z`
}

import { chance } from '../noise'
import type { Tracer } from './outline'
import type { Ring } from './rings'

/** Longer edges are quays and dikes, which people built straight. */
const longestNatural = 320

const isNatural = (x1: number, y1: number, x2: number, y2: number) =>
  Math.hypot(x2 - x1, y2 - y1) < longestNatural

/** The data's corners cut off, except where quays meet. */
export function withCutCorners(ring: Ring): Ring {
  const out: Ring = []
  const { length } = ring
  for (let i = 0; i < length; i += 2) {
    const [x, y] = [ring[i]!, ring[i + 1]!]
    const [beforeX, beforeY] = [ring[(i + length - 2) % length]!, ring[(i + length - 1) % length]!]
    const [afterX, afterY] = [ring[(i + 2) % length]!, ring[(i + 3) % length]!]
    if (isNatural(beforeX, beforeY, x, y) && isNatural(x, y, afterX, afterY)) {
      out.push(x + (beforeX - x) * 0.27, y + (beforeY - y) * 0.27)
      out.push(x + (afterX - x) * 0.27, y + (afterY - y) * 0.27)
    } else out.push(x, y)
  }
  return out
}

/** Points between the two ends of a natural shore: half-way ones moved aside, again and again. */
export function roughen(x1: number, y1: number, x2: number, y2: number, tracer: Tracer) {
  const length = Math.hypot(x2 - x1, y2 - y1)
  if (length < 8 || length > longestNatural) return
  const aside = (chance(Math.round(x1 + x2), Math.round(y1 + y2), 5) - 0.5) * 0.36
  const x = (x1 + x2) / 2 + (y2 - y1) * aside
  const y = (y1 + y2) / 2 - (x2 - x1) * aside
  roughen(x1, y1, x, y, tracer)
  tracer.to(x, y)
  roughen(x, y, x2, y2, tracer)
}

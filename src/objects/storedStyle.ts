import { clamp } from '../base/numbers'
import { map, number, orElse } from '../base/readers'

export const highestZoom = 22

/** Reads a number, moved to the nearer limit when it lies beyond; `usual` stands for a missing one. */
export const within = (least: number, most: number, usual: number) =>
  orElse(
    map(number, value => clamp(value, least, most)),
    usual,
  )

/** The zoom levels between which something is seen on the map. */
export interface ZoomRange {
  minDisplayZoom: number
  maxDisplayZoom: number
}

/** Some were stored with the two ends the wrong way round. */
export const inOrder = <R extends ZoomRange>(range: R): R => ({
  ...range,
  minDisplayZoom: Math.min(range.minDisplayZoom, range.maxDisplayZoom),
  maxDisplayZoom: Math.max(range.minDisplayZoom, range.maxDisplayZoom),
})

/** Remembers what was read of each stored object: those are never changed in place, and the map is drawn often. */
export function readOnce<S extends object, T>(read: (stored: S) => T): (stored: S) => T {
  const known = new WeakMap<S, T>()
  return stored => {
    const value = known.get(stored)
    if (value !== undefined || known.has(stored)) return value as T
    const fresh = read(stored)
    known.set(stored, fresh)
    return fresh
  }
}

import { clamp } from '../base/numbers'
import { map, number, orElse } from '../base/readers'

export const highestZoom = 22

/** A number kept between two limits. */
export const within = (least: number, most: number, usual: number) =>
  orElse(
    map(number, value => clamp(value, least, most)),
    usual,
  )

/** From how far and how near something is seen on the map. */
export interface ZoomRange {
  minDisplayZoom: number
  maxDisplayZoom: number
}

/** Also where the two ends were stored the wrong way round. */
export const inOrder = <R extends ZoomRange>(range: R): R => ({
  ...range,
  minDisplayZoom: Math.min(range.minDisplayZoom, range.maxDisplayZoom),
  maxDisplayZoom: Math.max(range.minDisplayZoom, range.maxDisplayZoom),
})

/** What is stored is never changed in place, so it needs to be read only once, however often the map is drawn. */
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

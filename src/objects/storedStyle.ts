import { clamp } from '../common/numbers'
import { map, number, orElse } from '../common/values'

export const highestZoom = 22

/** A number kept between two limits. */
export const within = (least: number, most: number, usual: number) =>
  orElse(
    map(number, value => clamp(value, least, most)),
    usual,
  )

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

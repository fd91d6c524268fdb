import { ease, mix } from '../smooth'

/** A whole number that is always the same for the same grid point, and unlike its neighbours'. */
function hash(x: number, y: number, z: number, seed: number): number {
  let h = Math.imul(x, 374761393) ^ Math.imul(y, 668265263) ^ Math.imul(z, 1440662683) ^ Math.imul(seed, 7919)
  h = Math.imul(h ^ (h >>> 13), 1274126177)
  h = Math.imul(h ^ (h >>> 15), 2246822519)
  return (h ^ (h >>> 16)) >>> 0
}

/** How far the way from a grid point runs along that point's slope: one of the twelve edges of a cube. */
function slope(hashed: number, x: number, y: number, z: number): number {
  const direction = hashed & 15
  const u = direction < 8 ? x : y
  const v = direction < 4 ? y : direction === 12 || direction === 14 ? x : z
  return (direction & 1 ? -u : u) + (direction & 2 ? -v : v)
}

/** Smooth random values of about -1..1 with hills and hollows of about one unit, after Ken Perlin. */
export function noise(x: number, y: number, z: number, seed: number): number {
  const level = Math.floor(z)
  const height = z - level
  return 1.35 * mix(layer(x, y, level, height, seed), layer(x, y, level + 1, height - 1, seed), ease(height))
}

/** What the four grid points of one level make of the place, `height` above them. */
function layer(x: number, y: number, level: number, height: number, seed: number): number {
  const column = Math.floor(x)
  const row = Math.floor(y)
  const east = x - column
  const north = y - row
  const south = mix(
    slope(hash(column, row, level, seed), east, north, height),
    slope(hash(column + 1, row, level, seed), east - 1, north, height),
    ease(east),
  )
  const far = mix(
    slope(hash(column, row + 1, level, seed), east, north - 1, height),
    slope(hash(column + 1, row + 1, level, seed), east - 1, north - 1, height),
    ease(east),
  )
  return mix(south, far, ease(north))
}

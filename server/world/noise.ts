/** A number of 0..1 that is always the same for the same grid point. */
function hash(x: number, y: number, z: number, seed: number): number {
  let h = Math.imul(x, 374761393) ^ Math.imul(y, 668265263) ^ Math.imul(z, 2147483647 - seed * 7919) ^ seed
  h = Math.imul(h ^ (h >>> 13), 1274126177)
  h = Math.imul(h ^ (h >>> 15), 2246822519)
  return ((h ^ (h >>> 16)) >>> 0) / 0xffffffff
}

const ease = (t: number) => t * t * t * (t * (t * 6 - 15) + 10)
const mix = (a: number, b: number, t: number) => a + (b - a) * t

/** Smooth random values of about -1..1: neighbouring points agree, points a unit or more apart don't know each other. */
export function noise(x: number, y: number, z: number, seed: number): number {
  const [x0, y0, z0] = [Math.floor(x), Math.floor(y), Math.floor(z)]
  const [u, v, w] = [ease(x - x0), ease(y - y0), ease(z - z0)]
  const along = (dy: number, dz: number) =>
    mix(hash(x0, y0 + dy, z0 + dz, seed), hash(x0 + 1, y0 + dy, z0 + dz, seed), u)
  const value = mix(mix(along(0, 0), along(1, 0), v), mix(along(0, 1), along(1, 1), v), w)
  return value * 2 - 1
}

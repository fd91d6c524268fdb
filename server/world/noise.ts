/** A whole number that is always the same for the same grid point, and unlike its neighbours'. */
function hash(x: number, y: number, z: number, seed: number): number {
  let h = Math.imul(x, 374761393) ^ Math.imul(y, 668265263) ^ Math.imul(z, 1440662683) ^ Math.imul(seed, 7919)
  h = Math.imul(h ^ (h >>> 13), 1274126177)
  h = Math.imul(h ^ (h >>> 15), 2246822519)
  return (h ^ (h >>> 16)) >>> 0
}

/** How far the way to a grid point runs along that point's slope: one of the twelve edges of a cube. */
function slope(direction: number, x: number, y: number, z: number): number {
  const u = direction < 8 ? x : y
  const v = direction < 4 ? y : direction === 12 || direction === 14 ? x : z
  return (direction & 1 ? -u : u) + (direction & 2 ? -v : v)
}

const ease = (t: number) => t * t * t * (t * (t * 6 - 15) + 10)
const mix = (a: number, b: number, t: number) => a + (b - a) * t

/** Smooth random values of about -1..1 with hills and hollows of about one unit, after Ken Perlin. */
export function noise(x: number, y: number, z: number, seed: number): number {
  const [x0, y0, z0] = [Math.floor(x), Math.floor(y), Math.floor(z)]
  const [dx, dy, dz] = [x - x0, y - y0, z - z0]
  const corner = (i: number, j: number, k: number) =>
    slope(hash(x0 + i, y0 + j, z0 + k, seed) & 15, dx - i, dy - j, dz - k)
  const [u, v, w] = [ease(dx), ease(dy), ease(dz)]
  const edge = (j: number, k: number) => mix(corner(0, j, k), corner(1, j, k), u)
  return 1.35 * mix(mix(edge(0, 0), edge(1, 0), v), mix(edge(0, 1), edge(1, 1), v), w)
}

import { chance } from '../noise'

/** Directions of the gradients at the grid points, x and y in turn; the grid repeats after 256 points. */
const grid = 256
const gradients = new Float32Array(grid * grid * 2)
for (let i = 0; i < grid * grid; i++) {
  const angle = chance(i, 0, 3) * 2 * Math.PI
  gradients[i * 2] = Math.cos(angle) * 1.5
  gradients[i * 2 + 1] = Math.sin(angle) * 1.5
}

/**
 * Ground worn by water, about -1..1 high: each layer shows less where those before it are steep, which leaves
 * crests with branching sides and smooth valley floors.
 */
export function worn(x: number, y: number, layers: number): number {
  let height = 0
  let strength = 0.6
  let steepX = 0
  let steepY = 0
  // Each layer is turned against the one before, so that their grids never meet.
  let cos = 1
  let sin = 0
  let scale = 1
  for (let i = 0; i < layers; i++) {
    const u = (cos * x - sin * y) * scale + i * 19.3
    const v = (sin * x + cos * y) * scale + i * 47.9
    const x0 = Math.floor(u)
    const y0 = Math.floor(v)
    const fx = u - x0
    const fy = v - y0
    const top = (y0 & 255) * grid
    const bottom = ((y0 + 1) & 255) * grid
    const left = x0 & 255
    const right = (x0 + 1) & 255
    const a = (top + left) * 2
    const b = (top + right) * 2
    const c = (bottom + left) * 2
    const d = (bottom + right) * 2
    const [ax, ay] = [gradients[a]!, gradients[a + 1]!]
    const [bx, by] = [gradients[b]!, gradients[b + 1]!]
    const [cx, cy] = [gradients[c]!, gradients[c + 1]!]
    const [dx, dy] = [gradients[d]!, gradients[d + 1]!]
    const va = ax * fx + ay * fy
    const vb = bx * (fx - 1) + by * fy
    const vc = cx * fx + cy * (fy - 1)
    const vd = dx * (fx - 1) + dy * (fy - 1)
    const ux = fx * fx * fx * (fx * (fx * 6 - 15) + 10)
    const uy = fy * fy * fy * (fy * (fy * 6 - 15) + 10)
    const sx = 30 * fx * fx * (fx * (fx - 2) + 1)
    const sy = 30 * fy * fy * (fy * (fy - 2) + 1)
    const bend = va - vb - vc + vd
    const value = va + ux * (vb - va) + uy * (vc - va) + ux * uy * bend
    const slopeU =
      ax + ux * (bx - ax) + uy * (cx - ax) + ux * uy * (ax - bx - cx + dx) + sx * (uy * bend + vb - va)
    const slopeV =
      ay + ux * (by - ay) + uy * (cy - ay) + ux * uy * (ay - by - cy + dy) + sy * (ux * bend + vc - va)
    steepX += slopeU
    steepY += slopeV
    height += (strength * value) / (1 + 0.8 * (steepX * steepX + steepY * steepY))
    strength *= 0.53
    scale *= 2
    const turned = cos * 0.8 - sin * 0.6
    sin = cos * 0.6 + sin * 0.8
    cos = turned
  }
  return height
}

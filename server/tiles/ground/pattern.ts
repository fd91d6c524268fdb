import { chance, noise } from '../noise'

/** Crowns of trees seen from above: 0 between them, 1 on a crown's sunny side. */
export function crowns(x: number, y: number): number {
  const u = x / 7
  const v = y / 7
  const column = Math.floor(u)
  const row = Math.floor(v)
  let best = 0
  for (let j = -1; j <= 1; j++) {
    for (let i = -1; i <= 1; i++) {
      const cx = column + i + 0.2 + 0.6 * chance(column + i, row + j, 1)
      const cy = row + j + 0.2 + 0.6 * chance(column + i, row + j, 2)
      const size = 0.55 + 0.4 * chance(column + i, row + j, 3)
      const dx = (u - cx) / size
      const dy = (v - cy) / size
      const square = dx * dx + dy * dy
      if (square < 1) {
        const lit = (1 - square) * 0.5 + 0.5 - (dx + dy) * 0.32
        if (lit > best) best = lit
      }
    }
  }
  return best
}

/** Neighbouring fields taken together, for views that are too far away for single ones: 0..1. */
export function farm(x: number, y: number): number {
  const bend = 90 * noise(x / 700, y / 700)
  return chance(
    Math.floor((x * 0.9 + y * 0.44 + bend) / 230),
    Math.floor((y * 0.9 - x * 0.44 - bend) / 130),
    15,
  )
}

/** Which field lies at a point, 0..1 for its crop, or -1 on the path between two. */
export function plot(x: number, y: number): number {
  // Farms end at brooks and paths, which are never straight.
  const brook = 210 * noise(x / 820, y / 820) + 40 * noise(x / 170, y / 170)
  const patchX = Math.floor((x * 0.91 + y * 0.41 + brook) / 640)
  const patchY = Math.floor((y * 0.91 - x * 0.41 - brook) / 520)
  const angle = chance(patchX, patchY, 11) * 3
  const cos = Math.cos(angle)
  const sin = Math.sin(angle)
  const u = x * cos + y * sin
  const v = y * cos - x * sin
  const row = Math.floor(v / 27)
  const along = u / (60 + 70 * chance(patchX, row, 12))
  const column = Math.floor(along)
  if (v - row * 27 < 1.6 || along - column < 0.02) return -1
  // Neighbours mostly grow the same.
  const own = chance(column * 31 + patchX, row * 17 + patchY, 13)
  return own < 0.6 ? chance(patchX, patchY, 14) : (own - 0.6) / 0.4
}

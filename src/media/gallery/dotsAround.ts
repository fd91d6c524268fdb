import { clamp } from '../../base/numbers'

const most = 10

/** The pages for which dots stand: ten at most, which follow the present one. */
export function dotsAround(index: number, count: number): number[] {
  const first = clamp(index - 5, 0, count - most)
  return Array.from({ length: Math.min(count, most) }, (_, dot) => first + dot)
}

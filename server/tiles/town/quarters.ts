import { chance } from '../noise'

export type Quarter = 'park' | 'houses' | 'towers' | 'slabs'

/** What stands on a block. `lot` is the block's own random number, 0..1. */
export function quarterOf(density: number, lot: number): Quarter {
  if (lot < 0.07) return 'park'
  if (density < 0.95 + lot * 0.3) return 'houses'
  return lot > 0.62 ? 'towers' : 'slabs'
}

export const lotOf = (column: number, row: number) => chance(column, row, 31)

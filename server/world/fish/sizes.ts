import { rounded } from '../../../src/base/numbers'

/** Centimetres that an angler may hope for, and those of a fish of a lifetime; kilograms of a metre's length. */
type Size = readonly [usual: number, largest: number, fullness: number]

/** By the species' id. */
const sizes: Record<string, Size> = {
  '101': [18, 40, 20],
  '102': [42, 100, 15],
  '103': [60, 130, 13],
  '104': [28, 55, 16],
  '105': [22, 45, 20],
  '106': [24, 45, 13],
  '107': [65, 130, 12.5],
  '108': [18, 35, 11],
  '109': [50, 105, 12],
  '110': [70, 150, 13],
  '111': [45, 110, 8],
  '112': [14, 22, 9],
  '113': [7, 12, 10],
  '114': [15, 25, 6],
  '115': [25, 40, 12],
  '116': [40, 80, 9.5],
  '201': [45, 100, 8.5],
  '202': [30, 65, 16],
  '203': [42, 85, 11],
  '204': [32, 65, 15],
  '205': [13, 20, 11],
  '206': [32, 70, 13],
  '207': [70, 150, 9],
  '208': [30, 50, 12],
  '301': [28, 55, 19],
  '302': [50, 105, 10],
  '303': [24, 45, 19],
  '304': [17, 32, 19],
  '305': [35, 100, 15],
  '306': [35, 80, 18],
  '307': [30, 60, 11.5],
  '308': [80, 130, 0.6],
  '309': [55, 100, 7.5],
  '310': [38, 70, 11.5],
  '311': [28, 60, 20],
  '312': [28, 50, 15.5],
  '313': [40, 100, 10],
  '314': [80, 150, 7.5],
  '315': [20, 35, 26],
  '316': [20, 30, 11],
  '317': [18, 35, 11.5],
  '318': [30, 50, 10.5],
  '319': [18, 30, 7.5],
  '320': [20, 35, 15],
  '321': [22, 33, 12.5],
  '322': [22, 35, 14],
}

export function usualLength(speciesId: string): number | undefined {
  return sizes[speciesId]?.[0]
}

export const largestLength = (speciesId: string): number | undefined => sizes[speciesId]?.[1]

/** Kilograms of a fish of this length. */
export function weightOf(speciesId: string, length: number): number | undefined {
  const size = sizes[speciesId]
  return size && size[2] * (length / 100) ** 3
}

/** Kilograms: twice those of a fish of a lifetime, as a fat one may well exceed them. */
export function weightLimit(speciesId: string): number | undefined {
  const weight = weightOf(speciesId, largestLength(speciesId) ?? 0)
  return weight && Math.max(1, Math.ceil(2 * weight))
}

/** To ten grams; missing for a fish of less. */
export const usualWeight = (speciesId: string): number | undefined =>
  rounded(weightOf(speciesId, usualLength(speciesId) ?? 0) ?? 0) || undefined

/** Worth a list of its own: twice the usual weight of its species. */
export function isBig(speciesId: string, weight?: number): boolean {
  const usual = weightOf(speciesId, usualLength(speciesId) ?? 0)
  return usual !== undefined && weight !== undefined && weight >= 2 * usual
}

import type { FishingMethod } from '../fish/fish'

/** Where somebody asked for an interpretation, for which species, and whether the fishing came to pass. */
export interface SampleReport {
  place: string
  speciesId: string
  method: FishingMethod
  /** Days before today. */
  daysAgo: number
  /** 1: went fishing; 0: did not; 2: never said. */
  fishingStatus: 0 | 1 | 2
}

const outings: [place: string, speciesId: string, method: FishingMethod][] = [
  ['白城礁石', '301', 'h'],
  ['坂头水库', '101', 't'],
  ['五缘湾桥下', '302', 'l'],
  ['镇海角断崖', '304', 'h'],
  ['汀溪水库坝头', '201', 'l'],
  ['石码江滨', '102', 't'],
  ['椰风寨栈道', '303', 'h'],
  ['竹坝水库', '104', 't'],
  ['湖边水库南岸', '204', 'l'],
  ['浯屿南礁', '306', 'h'],
  ['石兜水库湾子', '202', 'l'],
]

const outcomes = [2, 1, 0, 1, 1] as const

/** Newest first, one every few days. */
export const sampleReports: SampleReport[] = Array.from({ length: 32 }, (_, i) => {
  const [place, speciesId, method] = outings[i % outings.length]!
  return { place, speciesId, method, daysAgo: i * 4 + (i % 3), fishingStatus: outcomes[i % outcomes.length]! }
})

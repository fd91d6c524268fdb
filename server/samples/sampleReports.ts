import { dayMs, dayOf, hourMs, midnightOf } from '../../src/base/chinaTime'
import type { Report } from '../fishing/reports'
import type { FishingMethod } from '../world/fish/species'
import { samplePlaces } from '../world/places/samplePlaces'

/** Who has asked for all of them. */
const userId = 10001

const outings: [place: string, speciesId: string, method: FishingMethod][] = [
  ['白城礁石', '301', 'h'],
  ['坂头水库', '101', 't'],
  ['五缘湾桥下', '302', 'l'],
  ['镇海角断崖', '304', 'h'],
  ['坂头水库大坝', '201', 'l'],
  ['石码江滨', '102', 't'],
  ['鳌园海堤', '303', 'h'],
  ['竹坝水库', '104', 't'],
  ['坂头水库东湾', '204', 'l'],
  ['浯屿南礁', '306', 'h'],
  ['竹坝水库大坝', '202', 'l'],
]

const outcomes = [2, 1, 0, 1, 1] as const

/** Newest first, one every few days before now. */
export const sampleReports = (now: number): Omit<Report, 'id'>[] =>
  Array.from({ length: 32 }, (_, i) => {
    const [place, speciesId, method] = outings[i % outings.length]!
    const daysAgo = i * 4 + (i % 3)
    const midnight = midnightOf(dayOf(now)) - daysAgo * dayMs
    return {
      userId,
      placeId: samplePlaces.find(({ name }) => name === place)!.id,
      speciesId,
      method,
      day: dayOf(midnight),
      // Asked for on the evening before, never at quite the same time.
      createdAt: midnight - (4 - (daysAgo % 3)) * hourMs + daysAgo * 47_000,
      fishingStatus: outcomes[i % outcomes.length]!,
    }
  })

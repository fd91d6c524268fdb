import { convertCoordinates, type Position, type Wgs84 } from '../../../src/base/coordinates'
import { haversineMeters } from '../../../src/shared/distance'
import type { Places } from '../../places/places'
import { asFindable, type Findable, ofGeography, townsAsFound } from './findables'

/** Nobody types more than this to find a place; the rest would only cost time. */
const longest = 40
const mostWords = 5

const prepared = (item: Findable) => ({
  item,
  name: item.name.toLowerCase(),
  isCity: item.typeName === '城市',
  text: `${item.name} ${item.typeName} ${item.address}${item.name}`.toLowerCase(),
})
const geography = [...ofGeography, ...townsAsFound].map(prepared)

/** Before the word for what is looked for; the nearest come first anyway. */
const nearMe = /^(我|我的)?(附近|周边|最近)的?(?=.)/

/** Metres that people drive for a day of fishing. */
const dayTrip = 300_000

/**
 * Whatever holds all words in name, kind or address: the very name first, then what is within reach.
 * @param nearestOf where something is closest to the one who asks, as a river's middle may be far from its shore
 */
export function search(
  keyword: string,
  places: Places,
  from?: Position,
  nearestOf: (item: Findable) => Wgs84 = ({ position }) => position,
): Findable[] {
  const everything = [...places.all().map(asFindable).map(prepared), ...geography]
  const asked = keyword.trim().replace(nearMe, '')
  const words = [...new Set(asked.slice(0, longest).toLowerCase().split(/\s+/).filter(Boolean))]
  const at = from && convertCoordinates(from, 'wgs84')
  const metresTo = (item: Findable) => (at ? haversineMeters(at, nearestOf(item)) : 0)
  const found = withWords(everything, words.slice(0, mostWords), metresTo)
  if (found.length > 0 || words.length !== 1) return found
  // "杭州西湖" is two names in one.
  const [word] = words as [string]
  const ends = [word.slice(0, 2), word.slice(-2)]
  const possible = everything.filter(({ text }) => ends.every(end => text.includes(end)))
  for (let i = 2; i <= word.length - 2; i++) {
    const parted = withWords(possible, [word.slice(0, i), word.slice(i)], metresTo)
    if (parted.length > 0) return parted
  }
  return []
}

function withWords(
  everything: typeof geography,
  words: string[],
  metresTo: (item: Findable) => number,
): Findable[] {
  if (words.length === 0) return []
  return everything
    .filter(({ text }) => words.every(word => text.includes(word)))
    .map(({ item, name, text, isCity }) => {
      const metres = metresTo(item)
      const rank = Math.min(...words.map(word => rankOf(name, text, word)))
      // Whoever names a place means it, wherever that is; a shop with the word in its name is one of many.
      const isFar = rank > 1 && metres > dayTrip
      // Whoever says "厦门" means the city, not the tide station of that name.
      return { found: item, metres, rank: rank + (isFar ? 10 : 0) - (isCity ? 1.5 : 0) }
    })
    .sort((a, b) => a.rank - b.rank || a.metres - b.metres)
    .map(({ found }) => found)
}

/**
 * "西湖" itself, also with its address before it, then the districts and towns that go by it, names that begin with it,
 * that hold it, and others.
 */
function rankOf(name: string, text: string, word: string): number {
  if (word.length >= name.length && text.endsWith(word)) return 0
  if (name.startsWith(word)) return /^[市区县镇]$/.test(name.slice(word.length)) ? 1 : 2
  return name.includes(word) ? 3 : 4
}

import { convertCoordinates, type Position, type Wgs84, wgs84 } from '../../../src/base/coordinates'
import { haversineMeters } from '../../../src/shared/distance'
import { placeKind } from '../../../src/shared/placeKind'
import type { Places } from '../../places/places'
import { asFindable, type Findable, ofGeography, townsAsFound } from './findables'

/** Nobody types more than this to find a place; the rest would only cost time. */
const longest = 40
const mostWords = 5

/** What people type for a kind of place beside its name. */
const kindWords: Record<number, string> = {
  [placeKind.fishingGround]: '收费鱼塘 黑坑 塘钓 钓鱼场 垂钓园',
  [placeKind.tideStation]: '潮汐表 潮水表',
  [placeKind.shop]: '钓具店 鱼具店 饵料店',
  [placeKind.market]: '海鲜市场 水产市场 农贸市场',
}

const prepared = (item: Findable) => ({
  item,
  names: [item.name, ...(item.otherNames ?? [])].map(name => name.toLowerCase()),
  isCity: item.typeName === '城市',
  text: [
    ...[item.name, ...(item.otherNames ?? []), item.typeName, kindWords[item.type] ?? ''],
    item.address + item.name,
  ]
    .join(' ')
    .toLowerCase(),
})
const geography = [...ofGeography, ...townsAsFound].map(prepared)

/** Before the word for what is looked for; the nearest come first anyway. */
const nearMe = /^(我|我的)?(附近|周边|最近)的?(?=.)/

/** Metres that people drive for a day of fishing. */
const dayTrip = 300_000

/** Where something is closest to a place, as a river's middle may be far from it. */
type NearestOf = (item: Findable, to?: Wgs84) => Wgs84

/** Whatever holds all words in name, kind or address: the very name first, then what is within reach. */
export function search(
  keyword: string,
  places: Places,
  from?: Position,
  nearestOf: NearestOf = ({ position }) => position,
): Findable[] {
  const everything = [...places.all().map(asFindable).map(prepared), ...geography]
  const asked = keyword.trim().replace(nearMe, '')
  const words = [...new Set(asked.slice(0, longest).toLowerCase().split(/\s+/).filter(Boolean))]
  const at = from && convertCoordinates(from, 'wgs84')
  const metresTo = (item: Findable) => (at ? haversineMeters(at, nearestOf(item, at)) : 0)
  const [word = ''] = words
  // "杭州西湖" is two names in one.
  const pairs = words.length === 1 ? halvesOf(word) : [words]
  const meant = pairs.flatMap(pair => waterOfTown(pair, nearestOf) ?? [])
  const others = () => {
    const found = withWords(everything, words.slice(0, mostWords), metresTo)
    if (found.length > 0 || words.length !== 1) return found
    const ends = [word.slice(0, 2), word.slice(-2)]
    const possible = everything.filter(({ text }) => ends.every(end => text.includes(end)))
    for (const pair of pairs) {
      const parted = withWords(possible, pair, metresTo)
      if (parted.length > 0) return parted
    }
    return []
  }
  return [...meant, ...others().filter(({ id }) => meant.every(water => water.id !== id))]
}

const halvesOf = (word: string) =>
  Array.from({ length: Math.max(0, word.length - 3) }, (_, i) => [word.slice(0, i + 2), word.slice(i + 2)])

/** Metres from a town within which a water is also its own. */
const ofTown = 50_000

/** "武汉长江" is the piece of the river that is nearest to the city. */
function waterOfTown([first, second, third]: string[], nearestOf: NearestOf): Findable | undefined {
  if (!first || !second || third) return undefined
  for (const [town, name] of [
    [first, second],
    [second, first],
  ]) {
    const water = geography.find(({ item, names }) => item.type === placeKind.water && names.includes(name!))
    if (!water) continue
    const { item } = water
    const [nearest] = geography
      .filter(
        ({ item, names }) => isTown(item) && [names[0], names[0]!.replace(/[市区县]$/, '')].includes(town),
      )
      .map(({ item: { position } }) => ({
        position,
        metres: haversineMeters(position, nearestOf(item, position)),
      }))
      .sort((a, b) => a.metres - b.metres)
    if (!nearest || nearest.metres > ofTown) continue
    // A small one is shown whole.
    return lengthOf(item) > ofTown ? { ...item, box: undefined, near: nearest.position } : item
  }
  return undefined
}

const isTown = ({ typeName }: Findable) => typeName === '城市' || typeName === '区县'

const lengthOf = ({ box }: Findable) =>
  box ? haversineMeters(wgs84(box.south, box.west), wgs84(box.north, box.east)) : 0

function withWords(
  everything: typeof geography,
  words: string[],
  metresTo: (item: Findable) => number,
): Findable[] {
  if (words.length === 0) return []
  return everything
    .filter(({ text }) => words.every(word => text.includes(word)))
    .map(({ item, names, text, isCity }) => {
      const metres = metresTo(item)
      const isOfProvince = isCity && words.some(word => isProvince(item.address, word))
      const rank = Math.min(
        isOfProvince ? 1.5 : 4,
        ...words.flatMap(word => names.map((name, i) => rankOf(name, i === 0 ? text : '', word))),
      )
      // Whoever names a place means it, wherever that is; a shop with the word in its name is one of many.
      const isFar = rank >= 2 && metres > dayTrip
      // Whoever says "厦门" means the city, not the tide station of that name.
      return { found: item, metres, rank: rank + (isFar ? 10 : 0) - (isCity ? 1.5 : 0) }
    })
    .sort((a, b) => a.rank - b.rank || a.metres - b.metres)
    .map(({ found }) => found)
}

/** Whoever says "海南" means its cities, not the districts of that name elsewhere. */
const isProvince = (address: string, word: string) =>
  address.startsWith(word) && /^(省|.*自治区)?$/.test(address.slice(word.length))

/**
 * "西湖" itself, also with its address before it, then the districts and towns that go by it, names that begin with it,
 * that hold it, and others.
 */
function rankOf(name: string, text: string, word: string): number {
  if (name === word || (word.length >= name.length && text.endsWith(word))) return 0
  if (name.startsWith(word)) return /^[市区县镇]$/.test(name.slice(word.length)) ? 1 : 2
  return name.includes(word) ? 3 : 4
}

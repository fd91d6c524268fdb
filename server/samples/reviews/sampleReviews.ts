import { dayMs, dayOf, hourMs, midnightOf, minuteMs } from '../../../src/base/chinaTime'
import { placeKind } from '../../../src/common/placeKind'
import type { Place } from '../../places/places'
import type { NewReview } from '../../reviews/reviews'
import { Dice } from '../../world/dice'
import { speciesOfId } from '../../world/fish/fish'
import { banZones } from '../../world/geography/banZones'
import { waterAt } from '../../world/geography/waterAt'
import { lakes } from '../../world/geography/waters'
import { aboutGround } from '../../world/places/sampleFacts'
import { samplePlaces } from '../../world/places/samplePlaces'
import { anglers } from '../anglers'
import { haunts, speciesIn } from '../catches/haunts'
import { endings, subjects } from './reviewWords'

interface Reviewed {
  id: number
  kind: keyof typeof subjects
  /** What stands for a word in braces; a sentence with another one is left out. */
  words: Record<string, string | undefined>
  pictures: string[]
}

interface SampleReview extends NewReview {
  /** Who finds it useful. */
  usefulTo: number[]
}

/** What the people of the sample world say about the places near home, each at most once about one. */
export function sampleReviews(now: number): SampleReview[] {
  return [...samplePlaces.flatMap(asReviewed), ...watersNear()].flatMap(place => reviewsOf(place, now))
}

/** Reached by boat. */
const islands = ['青屿礁盘', '浯屿南礁', '南碇岛', '海门岛东角', '鳄鱼屿蚝田', '小嶝码头', '皓月园礁石']

function asReviewed({ id, kind, name, position }: Place): Reviewed[] {
  const pictures = [4, 5, 6, 7, 8, 9].map(number => `/files/place-${id}x${number}.jpg`)
  const place = { id, pictures, words: { fish: fishAt([name], id) } }
  if (kind === placeKind.spot) {
    return [{ ...place, kind: islands.includes(name) ? 'island' : waterAt(position) ? 'bank' : 'seaside' }]
  }
  if (kind === placeKind.shop) return [{ ...place, kind: 'shop' }]
  if (kind === placeKind.market) return [{ ...place, kind: 'market' }]
  if (kind !== placeKind.fishingGround) return []
  const { costPrice: price, waterDepth: depth } = aboutGround(id)
  return [{ ...place, words: { ...place.words, price, depth }, kind: 'ground' }]
}

/** Those at which people fish, and those where they must not. */
function watersNear(): Reviewed[] {
  const spots = new Map<number, Place[]>()
  for (const place of samplePlaces) {
    const water = place.kind === placeKind.spot && waterAt(place.position)
    if (water) spots.set(water.id, [...(spots.get(water.id) ?? []), place])
  }
  const closed = lakes.filter(({ rings }) =>
    banZones.some(
      ({ season, province, polygons }) => !season && province === '福建省' && polygons.includes(rings),
    ),
  )
  return [
    ...[...spots].map(([id, around]) => ({
      id,
      kind: 'water' as const,
      words: {
        fish: fishAt(
          around.map(({ name }) => name),
          id,
        ),
      },
      pictures: around.map(spot => `/files/place-${spot.id}x4.jpg`),
    })),
    ...closed.map(({ id }) => ({ id, kind: 'closedWater' as const, words: {}, pictures: [] })),
  ]
}

/** One of those that are caught there most. */
function fishAt(names: string[], id: number): string | undefined {
  const haunt = Object.values(haunts)
    .flat()
    .find(({ place }) => names.includes(place))
  return haunt && speciesOfId(new Dice(id).weigh(speciesIn(haunt), each => each.commonness ** 2).id)?.name
}

function reviewsOf(place: Reviewed, now: number): SampleReview[] {
  const dice = new Dice(place.id, 1)
  if (dice.happens(0.08)) return []
  // A place stays as it is, whoever speaks of it.
  const quality = dice.between(0.45, 1)
  const known = subjects[place.kind].map(([good, bad]) => {
    const isGood = dice.happens(quality)
    return { isGood, sentences: (isGood ? good : bad).flatMap(each => filled(each, place.words)) }
  })
  const told = known.filter(({ sentences }) => sentences.length > 0)
  const today = midnightOf(dayOf(now))
  const authors = shuffled(dice, anglers).slice(0, dice.whole(1, 14))
  return authors.map(({ id: userId }) => {
    const points = shuffled(dice, told).slice(0, dice.whole(2, 3))
    const rating = starsFor(dice, points)
    const said = [...points.map(({ sentences }) => dice.pick(sentences)), dice.pick(endings[rating]!)]
    return {
      placeId: place.id,
      userId,
      rating,
      content: `${said.filter(Boolean).join('。')}。`,
      pictures: dice.happens(0.25) ? shuffled(dice, place.pictures).slice(0, dice.whole(1, 3)) : [],
      createdAt:
        today - dice.whole(1, 420) * dayMs + dice.whole(8, 22) * hourMs + dice.whole(0, 59) * minuteMs,
      usefulTo: shuffled(dice, anglers)
        .slice(0, Math.floor(7 * dice.throw() ** 2))
        .flatMap(({ id }) => (id === userId ? [] : [id])),
    }
  })
}

function starsFor(dice: Dice, points: { isGood: boolean }[]): number {
  const good = points.filter(({ isGood }) => isGood).length / points.length
  if (good === 1) return dice.happens(0.7) ? 5 : 4
  if (good > 0.5) return 4
  if (good > 0) return 3
  return dice.happens(0.7) ? 2 : 1
}

function filled(sentence: string, words: Reviewed['words']): string[] {
  const name = /\{(\w+)\}/.exec(sentence)?.[1]
  if (!name) return [sentence]
  const word = words[name]
  return word ? [sentence.replace(`{${name}}`, word)] : []
}

function shuffled<T>(dice: Dice, list: readonly T[]): T[] {
  return list
    .map(each => ({ each, order: dice.throw() }))
    .sort((a, b) => a.order - b.order)
    .map(({ each }) => each)
}

/*
 * Writes the reviews of sample places and of the waters around them. Places and waters are first
 * brought into one shape, Reviewed, which carries the kind that selects the sentences and the
 * words that fill their gaps. reviewsOf then draws authors, points, stars and endings for each,
 * from dice seeded by its id. Texts and ratings therefore don't depend on now, which just moves
 * the dates.
 */
import { dayMs, dayOf, hourMs, midnightOf, minuteMs } from '../../../src/base/chinaTime'
import { placeKind } from '../../../src/shared/placeKind'
import { allYear } from '../../../src/shared/season'
import type { Place } from '../../places/places'
import type { NewReview } from '../../reviews/reviews'
import { Dice } from '../../world/dice'
import { speciesOfId } from '../../world/fish/fish'
import { banZones } from '../../world/geography/banZones'
import { waterAt } from '../../world/geography/waterAt'
import { lakes, rivers } from '../../world/geography/waters'
import { aboutGround } from '../../world/places/sampleFacts'
import { samplePlaces } from '../../world/places/samplePlaces'
import { anglers } from '../anglers'
import { haunts, speciesIn } from '../catches/haunts'
import { endings, subjects } from './reviewWords'

interface Reviewed {
  /**
   * Of a place or of a water; it becomes the review's placeId and seeds the dice, so a changed id
   * means other reviews.
   */
  id: number
  kind: keyof typeof subjects
  /** What stands for a word in braces; a sentence with another one is left out. */
  words: Record<string, string | undefined>
  /**
   * The stock from which reviews draw; it may be empty, and then none has a picture.
   */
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

/**
 * Gives a list of one or none, so that flatMap drops places of a kind nobody reviews.
 */
function asReviewed({ id, kind, name, position }: Place): Reviewed[] {
  const pictures = [4, 5, 6, 7, 8, 9].map(number => `/files/place-${id}x${number}.jpg`)
  const place = { id, pictures, words: { fish: fishAt([name], id) } }
  if (kind === placeKind.spot) {
    // Asked before the water, or these would be taken for a bank or the seaside.
    if (islands.includes(name)) return [{ ...place, kind: 'island' }]
    const water = waterAt(position)
    // Makes riverBank, reservoirBank or bayBank, which have to exist as keys of subjects. Where
    // waterAt finds no water, the place counts as seaside.
    return [{ ...place, kind: water ? `${formOf(water)}Bank` : 'seaside' }]
  }
  if (kind === placeKind.shop) return [{ ...place, kind: 'shop' }]
  if (kind === placeKind.market) return [{ ...place, kind: 'market' }]
  if (kind !== placeKind.fishingGround) return []
  // Other kinds have no price or depth, so filled drops the sentences that need one.
  const { costPrice: price, waterDepth: depth } = aboutGround(id)
  return [{ ...place, words: { ...place.words, price, depth }, kind: 'ground' }]
}

type Water = NonNullable<ReturnType<typeof waterAt>>

/** A lake with an open shore that is no reservoir is a bay behind a dam. */
const formOf = ({ id, name }: Water): 'river' | 'reservoir' | 'bay' =>
  rivers.some(river => river.id === id) ? 'river' : name.includes('水库') ? 'reservoir' : 'bay'

/** They lie in the middle of a town, whatever they are called. */
const parkLakes = ['筼筜湖', '湖边水库']

/** Those at which people fish, and those where they must not. */
function watersNear(): Reviewed[] {
  // Keyed by the object itself: two places share an entry when waterAt hands back the same object
  // for both, not an equal copy.
  const spots = new Map<Water, Place[]>()
  for (const place of samplePlaces) {
    const water = place.kind === placeKind.spot && waterAt(place.position)
    if (water) spots.set(water, [...(spots.get(water) ?? []), place])
  }
  // The rings are compared by identity, so a lake counts as closed when a year-round zone of the
  // province holds the very same array.
  const closed = lakes.filter(({ rings }) =>
    banZones.some(
      ({ season, province, polygons }) =>
        season === allYear && province === '福建省' && polygons.includes(rings),
    ),
  )
  return [
    ...[...spots].map(([water, around]) => ({
      id: water.id,
      kind: formOf(water),
      words: {
        fish: fishAt(
          around.map(({ name }) => name),
          water.id,
        ),
      },
      pictures: around.map(spot => `/files/place-${spot.id}x4.jpg`),
    })),
    ...closed.map(({ id, name }) => ({
      id,
      kind: parkLakes.includes(name) ? ('parkLake' as const) : ('drinkingWater' as const),
      words: {},
      pictures: [],
    })),
  ]
}

/** One of those that are caught there most. */
function fishAt(names: string[], id: number): string | undefined {
  // The first match in the order of the anglers' ids decides the water. Squaring the commonness
  // favours the usual fish: 5 against 3 becomes 25 against 9. Without a haunt the result is
  // undefined, and sentences about fish are left out.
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
  // Nobody repeats what another one has written.
  const topics = subjects[place.kind].map(([good, bad]) => {
    // Drawn once for each topic, before there are authors, so no two of them contradict each other
    // on it. With a quality of 0.8, about four topics in five turn out good.
    const isGood = dice.happens(quality)
    const sentences = (isGood ? good : bad).flatMap(each => filled(each, place.words))
    return { isGood, unsaid: dice.shuffled(sentences) }
  })
  // Integer keys come out in ascending order, so the endings for one star are at index 0, hence
  // rating - 1 below.
  const unsaidEndings = Object.values(endings).map(each => dice.shuffled(each))
  // Reviews are dated from here, at least one day back and no later than 22:59, so none lies in
  // the future.
  const today = midnightOf(dayOf(now))
  const authors = dice.shuffled(anglers).slice(0, dice.whole(1, 14))
  return authors.map(({ id: userId }) => {
    // Looked up anew for each author, because those before him have used up sentences.
    const open = topics.filter(({ unsaid }) => unsaid.length > 0)
    const points = dice.shuffled(open).slice(0, dice.whole(1, 3))
    const rating = starsFor(dice, points)
    // The stars have to be known first, as they choose the list. When it is used up, pop gives
    // undefined and the join skips it.
    const ending = dice.happens(0.5) ? unsaidEndings[rating - 1]!.pop() : undefined
    // The points are the shared topics themselves, not copies, so what is popped here is gone for
    // the next author.
    const said = [...points.map(({ unsaid }) => unsaid.pop()), ending]
    // The author is taken out of usefulTo after the cut, so that list can be one shorter than
    // drawn.
    return {
      placeId: place.id,
      userId,
      rating,
      content: `${said.filter(Boolean).join('。')}。`,
      pictures: dice.happens(0.25) ? dice.shuffled(place.pictures).slice(0, dice.whole(1, 3)) : [],
      createdAt:
        today - dice.whole(1, 420) * dayMs + dice.whole(8, 22) * hourMs + dice.whole(0, 59) * minuteMs,
      usefulTo: dice
        .shuffled(anglers)
        .slice(0, Math.floor(7 * dice.throw() ** 2))
        .flatMap(({ id }) => (id === userId ? [] : [id])),
    }
  })
}

/**
 * Goes by the share of good points: all give 5 or 4, two of three give 4, one of two or one of
 * three gives 3, none gives 2 or 1.
 */
function starsFor(dice: Dice, points: { isGood: boolean }[]): number {
  const good = points.filter(({ isGood }) => isGood).length / points.length
  if (good === 1) return dice.happens(0.7) ? 5 : 4
  if (good > 0.5) return 4
  if (good > 0) return 3
  return dice.happens(0.7) ? 2 : 1
}

/**
 * Gives a list so that flatMap drops a sentence whose word is unknown. It fills the first gap of a
 * sentence, so each should have no more than one.
 */
function filled(sentence: string, words: Reviewed['words']): string[] {
  const name = /\{(\w+)\}/.exec(sentence)?.[1]
  if (!name) return [sentence]
  const word = words[name]
  return word ? [sentence.replace(`{${name}}`, word)] : []
}

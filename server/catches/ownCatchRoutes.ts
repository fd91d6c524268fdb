/*
 * Answers the signed-in angler's questions about his own catches: home page numbers, paged lists,
 * totals of a species and his fishing spots. Every route starts from catches.ownOf(user), lets
 * that selection filter and count, and reshapes the result into the fields the phone reads. Lists
 * of catches go through summaryOf, so a catch looks the same on the home page and in the diary. No
 * state is kept here between requests.
 */
import { dayMs, dayOf, midnightOf } from '../../src/base/chinaTime'
import type { User } from '../account/users'
import { pageAnswer, seconds } from '../answers'
import type { ServerParts } from '../api'
import { catchableSpecies, protectedSpecies, speciesOfId } from '../world/fish/fish'
import { otherFish } from '../world/fish/otherFish'
import { speciesPicturePath } from '../world/fish/pictures/fishPicture'
import type { Catch } from './catch'
import { catchSummary, fishOf, placeFields } from './catchAnswers'
import type { CatchSpot, SpeciesCount, Totals } from './Selection'

/** The diary reads on until it has the last 90 days, which for most anglers is one page of these. */
const pageSize = 200
const recently = 10
/** These never count as an angler's heaviest fish. */
const withoutRecord = [...protectedSpecies, otherFish].map(({ id }) => id)

/** What an angler has caught, for himself: hidden places and what he shares with nobody count as well. */
export function ownCatchRoutes(parts: ServerParts) {
  const { api, catches } = parts

  api.get('/v1/catch/homeData', { signedIn: true }, ({ user }) => {
    const own = catches.ownOf(user)
    const totals = own.totals()
    const latest = own.list({ order: 'lastCaught', size: recently })
    // Undefined for who has no catch that counts; recordOf then fills in zero and empty texts, and
    // no extra catch joins the latest ten.
    const [heaviest] = own.list({ order: 'byWeight', size: 1, except: withoutRecord })
    // The phone looks here for the place of the heaviest, too.
    const isTold = !heaviest || latest.some(({ id }) => id === heaviest.id)
    // fishNum counts species of the book, fishingNum every catch: a protected fish and a catchable
    // one give 1 and 2.
    return {
      fishNum: own.perSpecies().filter(isInBook).length,
      fishingNum: totals.catches,
      provinceNum: totals.provinces,
      spotNum: own.countSpots(),
      ...recordOf(heaviest),
      latelyList: (isTold ? latest : [...latest, heaviest]).map(caught => summaryOf(caught, user)),
    }
  })

  api.post('/v1/catch/catchRecordByFishPage', { signedIn: true }, ({ params, user, now }) => {
    const own = catches.ownOf(user)
    const current = params.page()
    // Filters left out stay undefined. The month begins at midnight in China: at half past
    // midnight on 1 July there, catches of 30 June are already out. A shownIds of 12,15 becomes
    // [12, 15].
    const wanted = {
      speciesId: params.text('fishId'),
      spotId: params.whole('recordSpotId'),
      catchIds: params.text('shownIds')?.split(',').map(Number),
      since: params.whole('month') === 1 ? midnightOf(`${dayOf(now).slice(0, 7)}-01`) : undefined,
    }
    const order = params.whole('sort') === 1 ? 'byWeight' : 'lastCaught'
    const records = own.list({ ...wanted, order, page: current, size: pageSize })
    // Takes the same filters as the list but no page, so it counts matches beyond this page too.
    const total = own.totals(wanted).catches
    return pageAnswer(
      records.map(caught => summaryOf(caught, user)),
      { current, size: pageSize, total },
    )
  })

  api.post('/v1/catch/getCatchRecordByFish', { signedIn: true }, ({ params, user }) => {
    const speciesId = params.text('fishId') ?? ''
    const { first, weight, isWeightEstimated, ...totals } = catches.ownOf(user).totals({ speciesId })
    const species = speciesOfId(speciesId)
    return {
      image: species ? speciesPicturePath(species) : '',
      fishTime: first === undefined ? '' : seconds(first),
      fishNum: totals.catches,
      fishWeight: weight,
      fishWeightEs: isWeightEstimated,
      fishReleaseNum: totals.released,
    }
  })

  api.post('/v1/catch/recordSpoList', { signedIn: true }, ({ user }) => {
    const own = catches.ownOf(user)
    const spots = own.spots()
    // Most days out first, then most catches; toSorted sorts a copy, so spotList keeps the order
    // of own.spots().
    const [top] = spots.toSorted((a, b) => b.days - a.days || b.count - a.count)
    return {
      avgDay: daysBetweenOutings(own.totals()),
      total: spots.length,
      spotList: spots.map(spotAnswer),
      spotTop: top ? spotAnswer(top) : null,
    }
  })

  const summaryOf = (caught: Catch, user: User) => ({
    ...catchSummary(parts, caught, user),
    cityName: caught.city,
    adName: caught.place?.district ?? '',
  })
}

/** As the collection book counts them. */
const isInBook = ({ speciesId }: SpeciesCount) => catchableSpecies.some(({ id }) => id === speciesId)

function recordOf(heaviest?: Catch) {
  const { fishName, fishImage, fishWeight } = heaviest ? fishOf(heaviest) : {}
  return {
    maxWeight: fishWeight ?? 0,
    maxCatchRecordId: heaviest ? String(heaviest.id) : '',
    maxCatchFishName: fishName ?? '',
    maxCatchFishImage: heaviest?.photos[0] ?? fishImage ?? '',
  }
}

/** Missing for who has been out only once. */
function daysBetweenOutings({ first, last, days }: Totals): number | null {
  // Two different days make the first gap; with one the division below would be by zero.
  if (first === undefined || last === undefined || days < 2) return null
  // Whole China days between first and last outing, over the gaps: out on the 1st, 4th and 11th
  // gives 10 / 2 = 5.
  return (midnightOf(dayOf(last)) - midnightOf(dayOf(first))) / dayMs / (days - 1)
}

/**
 * Expects the latest catch of a spot to have a place.
 */
function spotAnswer({ id, latest, count }: CatchSpot) {
  return {
    id,
    ...placeFields(latest.place!),
    cityName: latest.city,
    pic: latest.photos[0] ?? '',
    fishingNum: count,
    updateTime: seconds(latest.fishTime),
  }
}

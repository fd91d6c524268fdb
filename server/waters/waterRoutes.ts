/*
 * Answers what the app asks about one lake or river: its page, the fishing spots on it, its
 * catches and its figures. Each handler first turns waterId into a water or refuses, then works on
 * a Selection of the catches there, or on the spots that lie on it. The page also settles on one
 * point of the water, for which address, distance, rules and weather are then told. Only the page
 * has to wait, for the weather of that point.
 */
import { convertCoordinates, type Position } from '../../src/base/coordinates'
import { placeKind } from '../../src/shared/placeKind'
import { scoreIn } from '../../src/shared/sky/judgement'
import { kmh, valueIn } from '../../src/shared/unitFactors'
import type { User } from '../account/users'
import { refuse } from '../answers'
import type { ServerParts } from '../api'
import { anglerLevel, catchSummary } from '../catches/catchAnswers'
import { placeAt } from '../catches/placeAt'
import { lately, type Selection } from '../catches/Selection'
import type { Params } from '../params'
import { kilometresBetween, summaryOf } from '../places/placeAnswers'
import type { Place } from '../places/places'
import { type Today, todayAt } from '../places/spotBite'
import { iceWarning } from '../world/bite/biteAdvice'
import { dayIndex } from '../world/bite/biteIndex'
import { isSafeNow } from '../world/bite/biteSituation'
import { addressAt, addressOf } from '../world/geography/addresses'
import type { Sky } from '../world/sky/Sky'
import { findWater, outlineOf, placeOn, reviewTypeOfWater, tagsOf, unknownRuleAt } from './waterBody'
import { dailyCatches, monthlyCatches, nameOfSpecies } from './waterCounts'

/**
 * An unknown water ends the request here with 404, so the handlers need no check of their own.
 */
const waterIn = (params: Params) => findWater(params.whole('waterId')) ?? refuse('水域不存在', 404)

/** By the app's numbers. */
const catchLists: Record<string, Parameters<Selection['list']>[0]> = {
  1: { order: 'newest' },
  2: { order: 'praised' },
  3: { order: 'heaviest', bigOnly: true },
}

/** What an angler wants to know of a lake or river. */
export function waterRoutes(parts: ServerParts) {
  const { api, places, catches, follows, reviews, nature } = parts

  api.get('/v1/water/detail', async ({ params, user, now }) => {
    const water = waterIn(params)
    const visitor = params.position()
    // Only a river, which has a line, heeds the tapped point; a lake ignores it. Without one the
    // visitor's own position decides which part of the river is meant.
    const meant = 'line' in water ? params.position('placeLat', 'placeLon') : undefined
    const position = placeOn(water, meant ?? visitor)
    const today = await todayAt(parts, position, now, water)
    // Read after the only await. From here on nothing else can run in between, so all lists of the
    // answer tell of the same catches.
    const caught = catches.atWater(water.id)
    const rated = reviews.ratingOf(water.id)
    const { province, city, district, code } = addressAt(position)
    const { lat, lng } = convertCoordinates(position, 'gcj02')
    // Dangers are told only while fishing is open that day; otherwise the spread adds nothing.
    // Rules that do not apply are filtered out of the tags. fishTypeList names species without a
    // limit of days, whereas fishList keeps to the last ones. The city's code comes from the first
    // four digits of the district's, so 320506 gives 320500, and an absent code stays absent.
    return {
      id: String(water.id),
      name: water.name,
      address: addressOf({ name: water.name, position }),
      centerLat: lat,
      centerLon: lng,
      distance: kilometresBetween(position, visitor),
      rating: rated.average ?? null,
      commentNum: rated.total,
      tags: [...tagsOf(water, position, today.day), unknownRuleAt(places, water, position, today.day)].filter(
        Boolean,
      ),
      picList: [],
      ...visitorsOf(parts, caught, user),
      fishTypeList: caught
        .perSpecies()
        .map(({ speciesId }) => ({ fishId: speciesId, fishName: nameOfSpecies(speciesId) })),
      fishList: dailyCatches(caught, now),
      followed: follows.has(user, water.id),
      admin: false,
      layerDictType: reviewTypeOfWater(water),
      geometry: outlineOf(water),
      ...(today.isOpen && today.sky?.tellDangers(today.day)),
      weather: weatherOn(today, nature.sourceName),
      adCode: code,
      adName: district,
      cityName: city,
      provinceName: province,
      cityCode: code && `${code.slice(0, 4)}00`,
      areaM2: 'areaKm2' in water ? water.areaKm2 * 1e6 : null,
    }
  })

  api.get('/v1/water/waterAreaHotSpotList', ({ params }) => {
    // Spots are matched by the water's own id. They can be sorted only after hotSpot has counted
    // their catches.
    const { id } = waterIn(params)
    return places
      .ofKind(placeKind.spot)
      .filter(({ position }) => placeAt(places, position).waterId === id)
      .map(spot => hotSpot(parts, spot, params.position()))
      .sort((a, b) => b.totalNum - a.totalNum)
  })

  api.get('/v1/water/waterAreaCatchList', ({ params, user }) => {
    // A missing type, or a number other than these three, gets the newest catches.
    const wanted = catchLists[params.text('type') ?? ''] ?? catchLists[1]
    return catches
      .atWater(waterIn(params).id)
      .list({ ...wanted, speciesId: params.text('fishId'), size: 50 })
      .map(each => catchSummary(parts, each, user))
  })

  api.get('/v1/water/waterAreaCatchData', ({ params, now }) => {
    // The three lists reach back differently: the last days, six calendar months, and no limit for
    // the heaviest. A catch of forty days ago is missing only from the first.
    const caught = catches.atWater(waterIn(params).id)
    return {
      nearbyThirtyDayList: caught
        .perSpecies(lately)
        .map(({ speciesId, total }) => ({ fishName: nameOfSpecies(speciesId), total })),
      nearbySixMonthList: monthlyCatches(caught, now),
      top3WeightList: caught.list({ order: 'heaviest', size: 3 }).map(each => catchSummary(parts, each)),
    }
  })
}

/** So many visitors are listed; the number counts all. */
const mostVisitors = 30

/** Who has been there lately, most fish first, and the pictures that anglers took. */
export function visitorsOf(parts: ServerParts, caught: Selection, viewer?: User) {
  const { users, anglers } = parts
  // Kept whole so that peopleCount covers everybody: of 40 anglers 30 are listed, but 40 counted.
  // The pictures come from up to 20 catches, regardless of lately, and stop at ten.
  const visitors = caught.anglers(lately)
  return {
    activeFriendList: visitors.slice(0, mostVisitors).map(({ userId, catches }) => {
      const { nickName, avatarUrl } = users.find(userId)!
      return {
        usersId: String(userId),
        nickName,
        avatarUrl,
        usersLeve: anglerLevel(parts, userId),
        catchNum: catches,
        attention: anglers.isFollowed(userId, viewer),
      }
    }),
    newData: {
      peopleCount: visitors.length,
      picList: caught
        .list({ size: 20 })
        .flatMap(({ photos }) => photos)
        .slice(0, 10),
    },
  }
}

function weatherOn({ now, sky, bite }: Today, source: string) {
  // Without figures for this hour there is no weather at all. Without a bite the air is still
  // told, but no index or warning.
  if (!sky?.at(now)) return undefined
  return {
    source,
    hourlyIndex: bite?.hours.map(({ hour, score }) => ({ hour: `${hour}时`, index: score })),
    ...airAt(sky, now),
    ...(bite && { dayIndex: scoreIn(isSafeNow(bite), dayIndex(bite.hours)), warning: iceWarning(bite) }),
  }
}

function airAt(sky: Sky, time: Date) {
  // A wind speed of 0 stays 0 and a missing one stays undefined, since only other values are
  // converted.
  const { temperature, skycon, windDirection, windSpeed, pressure } = sky.at(time) ?? {}
  return {
    temperature,
    weather: skycon,
    wind: { direction: windDirection, speed: windSpeed && valueIn(kmh, windSpeed) },
    pressure,
  }
}

function hotSpot(parts: ServerParts, spot: Place, from?: Position) {
  const caught = parts.catches.atPlace(spot.id)
  // This alone decides whether a spot is hot: 2 is too few, 3 is enough, whatever totalNum says.
  const sevenNum = caught.count(7)
  return {
    ...summaryOf(parts, spot, from),
    addressMsg: spot.address,
    fishList: caught.perSpecies().map(({ speciesId }) => nameOfSpecies(speciesId)),
    tagList: parts.reviews.tagsOf(spot.id).map(({ tag }) => tag),
    hot: sevenNum >= 3,
    sevenNum,
    totalNum: caught.count(),
    sourceType: 1,
  }
}

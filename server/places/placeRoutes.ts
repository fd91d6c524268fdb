import type { Position } from '../../src/common/coordinates'
import { haversineMeters } from '../../src/common/distance'
import { placeKind } from '../../src/common/placeKind'
import { latLon, pageAnswer, refuse, type ServerParts, seconds, withMessage } from '../api'
import type { Params } from '../params'
import { wholeWaterId } from '../world/geography/waterAt'
import { findablesWith } from '../world/places/findables'
import type { Place, PlaceKind } from './places'

const pageSize = 10

/** Shops, markets and fishing grounds, and the places of every kind that people follow. */
export function placeRoutes(parts: ServerParts) {
  const { api, places, follows, pictures, reviews, catches } = parts
  pictures.draw('place', name => {
    const [, id, number] = /^(\d+)x(\d)$/.exec(name) ?? []
    const place = places.find(Number(id))
    return place && ['place', { id: place.id, kind: place.kind, name: place.name }, Number(number)]
  })

  const placeIn = (params: Params, name: string, kind: PlaceKind): Place =>
    places.find(params.whole(name), kind) ?? refuse('地点不存在')

  api.get('/v1/shop/getShopAddressInfo', ({ params }) => {
    const shop = placeIn(params, 'id', placeKind.shop)
    return {
      ...summaryOf(parts, shop, params.position()),
      layerDictType: shop.kind,
      reviewNum: reviews.ratingOf(shop.id).total,
      tel: shop.about.phone ?? '',
      addressInfo: { picList: picturesOf(shop).map(url => ({ url })) },
    }
  })

  api.get('/v3/shop/nearShopPage', ({ params }) => {
    const word = params.text('text') ?? ''
    const shops = places
      .ofKind(placeKind.shop)
      .filter(({ name, address }) => `${name}${address}`.includes(word))
    const current = params.page()
    const records = nearestFirst(shops, params.position())
      .slice((current - 1) * pageSize, current * pageSize)
      .map(shop => ({
        ...summaryOf(parts, shop, params.position()),
        cityname: shop.address.slice(0, 3),
      }))
    return pageAnswer(records, { current, size: pageSize, total: shops.length })
  })

  api.get('/v1/water/detailWetMarket', ({ params, user }) => {
    const market = placeIn(params, 'wetMarketId', placeKind.market)
    const others = places.ofKind(placeKind.market).filter(other => other.id !== market.id)
    return {
      ...summaryOf(parts, market, params.position()),
      layerDictType: market.kind,
      picList: picturesOf(market),
      tel: market.about.phone ?? '',
      followed: follows.has(user, market.id),
      nearbyWetMarketList: fiveAround(parts, market, others),
    }
  })

  api.get('/v1/water/spotBusinessDetailWater', ({ params, user }) => {
    const ground = placeIn(params, 'spotBusinessId', placeKind.fishingGround)
    return {
      ...summaryOf(parts, ground, params.position()),
      ...ground.about.ground,
      checkInNum: sumOf(
        catches
          .atPlace(ground.id)
          .anglers()
          .map(({ days }) => days),
      ),
      layerDictType: ground.kind,
      picList: picturesOf(ground),
      commentNum: reviews.ratingOf(ground.id).total,
      contactPhone: ground.about.phone ?? '',
      followed: follows.has(user, ground.id),
    }
  })

  api.get('/v1/water/setWaterFollowed', { signedIn: true }, ({ params, user, now }) => {
    const known = new Set(findablesWith(places).map(({ id }) => id))
    const ids = (params.text('ids') ?? '')
      .split(',')
      .map(id => String(wholeWaterId(Number(id)) || id))
      .filter(id => known.has(id))
    if (ids.length === 0) refuse('地点不存在')
    const followed = ids.map(id => follows.toggle(user, id, now))
    return withMessage(followed.includes(true) ? '已收藏' : '取消收藏')
  })

  // The app asks with two slashes.
  api.get('/v1/water//waterFollowedList', { signedIn: true }, ({ user }) => {
    const known = new Map(findablesWith(places).map(place => [place.id, place]))
    return follows.of(user).flatMap(({ placeId, createdAt }) => {
      const place = known.get(placeId)
      if (!place) return []
      const { id, name, type, typeName, address, position } = place
      const createTime = seconds(createdAt)
      return [
        {
          id,
          name,
          type,
          typeName,
          description: address,
          ...latLon(position),
          icon: '',
          free: 1,
          createTime,
        },
      ]
    })
  })
}

const sumOf = (numbers: number[]) => numbers.reduce((sum, each) => sum + each, 0)

const picturesOf = ({ about }: Place) => about.pictures ?? []

export const kilometresBetween = (position: Position, from?: Position) =>
  from ? Math.round(haversineMeters(position, from) / 10) / 100 : null

/** What all pages and lists show of a place, with the kilometres from there, mostly from the caller. */
export function summaryOf({ reviews }: Pick<ServerParts, 'reviews'>, place: Place, from?: Position) {
  return {
    id: String(place.id),
    name: place.name,
    address: place.address,
    ...latLon(place.position),
    distance: kilometresBetween(place.position, from),
    rating: reviews.ratingOf(place.id).average ?? null,
    pic: picturesOf(place)[0] ?? '',
  }
}

function nearestFirst(places: Place[], from?: Position): Place[] {
  return from
    ? places.toSorted((a, b) => haversineMeters(a.position, from) - haversineMeters(b.position, from))
    : places
}

/** The neighbours of a place, wherever the caller is. */
export const fiveAround = (parts: Pick<ServerParts, 'reviews'>, { position }: Place, others: Place[]) =>
  nearestFirst(others, position)
    .slice(0, 5)
    .map(other => summaryOf(parts, other, position))

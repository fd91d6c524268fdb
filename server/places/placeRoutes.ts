import { convertCoordinates } from '../../src/common/coordinates'
import { haversineMeters } from '../../src/common/distance'
import { refuse, type ServerParts, withMessage } from '../api'
import type { Params } from '../params'
import { findables } from '../world/places/findables'
import {
  groundDetails,
  phoneOf,
  picturesOf,
  startingRating,
  startingReviews,
} from '../world/places/placeDetails'
import { drawPlace } from '../world/places/placePictures'
import { PLACE_KINDS, type PlaceKind, placeOfId, placesOfKind, type WorldPlace } from '../world/places/places'

/** Shops, markets and fishing grounds, and the places of every kind that people follow. */
export function placeRoutes({ api, follows, pictures }: ServerParts) {
  pictures.draw('place', drawPlace)

  api.get('/v1/shop/getShopAddressInfo', ({ params }) => {
    const shop = placeIn(params, 'id', PLACE_KINDS.shop)
    return {
      ...summaryOf(shop, params),
      layerDictType: shop.kind,
      reviewNum: startingReviews(shop),
      tel: phoneOf(shop),
      addressInfo: { picList: picturesOf(shop).map(url => ({ url })) },
    }
  })

  api.get('/v3/shop/nearShopPage', ({ params }) => {
    const word = params.text('text') ?? ''
    const shops = placesOfKind(PLACE_KINDS.shop).filter(({ name, address }) =>
      `${name}${address}`.includes(word),
    )
    const page = params.page()
    const records = nearestFirst(shops, params).slice((page - 1) * 10, page * 10)
    return {
      records: records.map(shop => ({ ...summaryOf(shop, params), cityname: shop.address.slice(0, 3) })),
      current: page,
      pages: Math.ceil(shops.length / 10),
    }
  })

  api.get('/v1/water/detailWetMarket', ({ params, user }) => {
    const market = placeIn(params, 'wetMarketId', PLACE_KINDS.market)
    const others = placesOfKind(PLACE_KINDS.market).filter(other => other !== market)
    return {
      ...summaryOf(market, params),
      layerDictType: market.kind,
      picList: picturesOf(market),
      tel: phoneOf(market),
      followed: follows.has(user, market.id),
      nearbyWetMarketList: nearestFirst(others, params)
        .slice(0, 5)
        .map(other => summaryOf(other, params)),
    }
  })

  api.get('/v1/water/spotBusinessDetailWater', ({ params, user }) => {
    const ground = placeIn(params, 'spotBusinessId', PLACE_KINDS.ground)
    return {
      ...summaryOf(ground, params),
      ...groundDetails(ground),
      layerDictType: ground.kind,
      picList: picturesOf(ground),
      commentNum: startingReviews(ground),
      contactPhone: phoneOf(ground),
      followed: follows.has(user, ground.id),
    }
  })

  api.get('/v1/water/setWaterFollowed', { signedIn: true }, ({ params, user, now }) => {
    const ids = (params.text('ids') ?? '').split(',').filter(id => findables.some(place => place.id === id))
    if (ids.length === 0) refuse('地点不存在')
    const followed = ids.map(id => follows.toggle(user, id, now))
    return withMessage(followed.includes(true) ? '已收藏' : '取消收藏')
  })

  // The app asks with two slashes.
  api.get('/v1/water//waterFollowedList', { signedIn: true }, ({ user }) =>
    follows.of(user).flatMap(({ placeId, createdAt }) => {
      const place = findables.find(({ id }) => id === placeId)
      if (!place) return []
      const { id, name, type, typeName, address, position } = place
      const { lat, lng } = convertCoordinates(position, 'gcj02')
      const createTime = Math.floor(createdAt / 1000)
      return [
        { id, name, type, typeName, description: address, lat, lon: lng, icon: '', free: 1, createTime },
      ]
    }),
  )
}

function placeIn(params: Params, name: string, kind: PlaceKind): WorldPlace {
  const place = placeOfId(params.whole(name) ?? 0)
  return place?.kind === kind ? place : refuse('地点不存在')
}

/** What all pages and lists show of a place; kilometres from where the caller is, if he said so. */
export function summaryOf(place: WorldPlace, params: Params) {
  const { lat, lng } = convertCoordinates(place.position, 'gcj02')
  const metres = metresTo(place, params)
  return {
    id: String(place.id),
    name: place.name,
    address: place.address,
    lat,
    lon: lng,
    distance: metres === undefined ? null : Math.round(metres / 10) / 100,
    rating: startingRating(place),
    pic: picturesOf(place)[0],
  }
}

export const nearestFirst = (places: WorldPlace[], params: Params) =>
  places.toSorted((a, b) => (metresTo(a, params) ?? 0) - (metresTo(b, params) ?? 0))

function metresTo({ position }: WorldPlace, params: Params): number | undefined {
  const from = params.position()
  return from && haversineMeters(position, from)
}

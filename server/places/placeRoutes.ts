/*
 * Registers the drawing of place pictures and the routes for shops, markets and fishing grounds.
 * The three detail routes work alike: `placeIn` resolves the id under a fixed kind or refuses the
 * call, `detailOf` gives the common facts, and the route adds its own after them, so that its own
 * win where names clash. The shop list instead filters and pages summaries.
 */
import { placeKind } from '../../src/shared/placeKind'
import { pageAnswer } from '../answers'
import type { ServerParts } from '../api'
import { catchSummary } from '../catches/catchAnswers'
import { detailOf, neighboursOf, picturesOf, placeIn, placesNear, summaryOf } from './placeAnswers'

const pageSize = 10

/** Shops, markets and fishing grounds. */
export function placeRoutes(parts: ServerParts) {
  const { api, places, pictures, reviews, catches } = parts
  pictures.draw('place', name => {
    // `17001x2` means place 17001 and number 2; just one digit may follow the x.
    const [, id, number] = /^(\d+)x(\d)$/.exec(name) ?? []
    const place = places.find(Number(id))
    return place && ['place', { id: place.id, kind: place.kind, name: place.name }, Number(number)]
  })

  api.get('/v1/shop/getShopAddressInfo', call => {
    const shop = placeIn(parts, call.params.whole('id'), placeKind.shop)
    const said = reviews.page(shop.id, call.user, { size: 100 })
    return {
      ...detailOf(parts, shop, call),
      addressInfo: {
        picList: picturesOf(parts, shop).map(url => ({ url })),
        commentList: said.map(({ content }) => ({ content })),
        commentImgList: said.flatMap(({ pictures }) => pictures),
      },
    }
  })

  api.get('/v3/shop/nearShopPage', ({ params }) => {
    const word = params.text('text') ?? ''
    const from = params.position()
    // With a position this holds only shops of the surrounding area, nearest first; without one,
    // all shops in order of id, and their distance is null.
    const around = from ? placesNear(parts, placeKind.shop, from) : places.ofKind(placeKind.shop)
    const shops = around.filter(({ name, address }) => `${name}${address}`.includes(word))
    const current = params.page()
    // Page 2 takes the shops from index 10 up to 20. A page past the end is empty, while `total`
    // still counts all matches.
    const records = shops.slice((current - 1) * pageSize, current * pageSize).map(shop => ({
      ...summaryOf(parts, shop, from),
      cityname: shop.address.slice(0, 3),
    }))
    return pageAnswer(records, { current, size: pageSize, total: shops.length })
  })

  api.get('/v1/water/detailWetMarket', call => {
    const market = placeIn(parts, call.params.whole('wetMarketId'), placeKind.market)
    // The market's own distance counts from the caller, those of its neighbours from the market.
    return {
      ...detailOf(parts, market, call),
      nearbyWetMarketList: neighboursOf(parts, placeKind.market, market).map(other =>
        summaryOf(parts, other, market.position),
      ),
    }
  })

  api.get('/v1/water/spotBusinessDetailWater', call => {
    const ground = placeIn(parts, call.params.whole('spotBusinessId'), placeKind.fishingGround)
    const caught = catches.atPlace(ground.id)
    // Adds up days per angler: two anglers with 3 and 1 days make 4, even if those days coincide.
    return {
      ...detailOf(parts, ground, call),
      checkInNum: sumOf(caught.anglers().map(({ days }) => days)),
      catchRecordList: caught.list().map(each => catchSummary(parts, each, call.user)),
      commentNum: reviews.ratingOf(ground.id).total,
    }
  })
}

const sumOf = (numbers: number[]) => numbers.reduce((sum, each) => sum + each, 0)

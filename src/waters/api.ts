import type { Gcj02 } from '../base/coordinates'
import { listOf, orElse, record, text, wholeNumber } from '../base/values'
import { KeptQuestion } from '../common/loading/KeptQuestion'
import { loadFailedText } from '../common/loading/LoadState'
import { PlainQuestion } from '../common/loading/PlainQuestion'
import { placeKind } from '../common/placeKind'
import { fetchData, fetchDone } from '../net/answer'
import { apiGet } from '../net/api'
import type { Fields } from '../net/signature'
import { type FollowedPlace, readFollowedPlace } from './favourites/followedPlace'
import { askFrom, type MapPlace } from './place'
import { type PlaceDetail, readPlaceDetail } from './place/placeDetail'

const spotDetail = (id: string) => ({
  path: '/v1/water/spotDetail',
  fields: { waterSpotId: id, sourceType: 0 },
})

/** The kinds that the general page asks details for. */
const detailCalls: Record<number, (id: string) => { path: string; fields: Fields }> = {
  [placeKind.spot]: spotDetail,
  [placeKind.bridge]: spotDetail,
  [placeKind.shop]: id => ({ path: '/v1/shop/getShopAddressInfo', fields: { id } }),
  [placeKind.market]: id => ({ path: '/v1/water/detailWetMarket', fields: { wetMarketId: id } }),
}

export const hasPlaceDetail = ({ placeType }: MapPlace) => placeType in detailCalls

/** Kinds have ids of their own. */
const placeDetails = new KeptQuestion<Pick<MapPlace, 'placeType' | 'id'>, PlaceDetail>(
  'place',
  record({ placeType: wholeNumber, id: text }),
  orElse(readPlaceDetail, {}),
  20,
)

/** Nothing for a kind without details. */
export async function fetchPlaceDetail(place: MapPlace, signal: AbortSignal): Promise<PlaceDetail> {
  const { placeType, id } = place
  const call = detailCalls[placeType]?.(id)
  if (!call) return {}
  const answer = apiGet(call.path, { ...call.fields, ...askFrom(place) }, { signal })
  return placeDetails.ask({ placeType, id }, answer, '详情加载失败')
}

export const findLastPlaceDetail = placeDetails.known

/** The tackle shops around a place, nearest first, as the server tells them. */
export async function fetchNearShopPage({ lat, lng }: Gcj02, signal?: AbortSignal): Promise<unknown> {
  const question = { isMap: false, currentPage: 1, lat, lon: lng, sort: 1, text: '' }
  const answer = apiGet('/v3/shop/nearShopPage', question, { signal, needSign: true })
  return (await fetchData(answer, record({ records: value => value }), loadFailedText)).records
}

/** Follows a place, or stops when it was followed; gives the server's words for that. */
export const setWaterFollowed = ({ id, placeType }: Pick<MapPlace, 'id' | 'placeType'>) =>
  fetchDone(apiGet('/v1/water/setWaterFollowed', { type: placeType, ids: id }), '操作失败，请重试')

const followedPlaces = new PlainQuestion('followedPlaces', orElse(listOf(readFollowedPlace, 5000), []))

/** The server has this address with two slashes. */
export const fetchFollowedPlaces = (signal?: AbortSignal): Promise<FollowedPlace[]> =>
  followedPlaces.ask(apiGet('/v1/water//waterFollowedList', {}, { signal }), '加载收藏列表失败')

/** As the phone heard of them last. */
export const findLastFollowedPlaces = followedPlaces.known

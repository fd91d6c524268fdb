/*
 * Asks the server about shops and markets. The two detail fetchers come from one function and
 * share the kept answers, whereas the list of nearby shops is asked for directly and is not put
 * there.
 */
import { type Gcj02, latLon } from '../../base/coordinates'
import { record, text, wholeNumber } from '../../base/readers'
import { KeptQuestion } from '../../common/loading/KeptQuestion'
import { fetchData } from '../../net/answer'
import { apiGet } from '../../net/api'
import { loadFailedText } from '../../net/userTexts'
import { askFrom, type MapPlace } from '../place'
import { type ListedPlace, readListedPlaces, readPlaceDetail } from './placeDetail'

/** Kept by kind and id, since places of different kinds may have the same id. */
export const placeDetails = new KeptQuestion(
  'place',
  record({ placeType: wholeNumber, id: text }),
  readPlaceDetail,
  20,
)

/**
 * Makes a fetcher for one address. The servers' names for the id differ, so market '7' is sent as
 * wetMarketId=7 and shop '7' as id=7.
 */
const ask = (path: string, idName: string) => (place: MapPlace, signal: AbortSignal) => {
  const { placeType, id } = place
  const call = apiGet(path, { [idName]: id, ...askFrom(place) }, { signal })
  return placeDetails.ask({ placeType, id }, call, '详情加载失败')
}

export const fetchShopAddressInfo = ask('/v1/shop/getShopAddressInfo', 'id')
export const fetchWetMarketDetail = ask('/v1/water/detailWetMarket', 'wetMarketId')

/** The tackle shops around a place, nearest first. */
export async function fetchNearShopPage(near: Gcj02, signal?: AbortSignal): Promise<ListedPlace[]> {
  // Only the first page is asked for, so shops beyond it never show up in the result.
  const question = { isMap: false, currentPage: 1, ...latLon(near), sort: 1, text: '' }
  const answer = apiGet('/v3/shop/nearShopPage', question, { signal, needSign: true })
  return (await fetchData(answer, record({ records: readListedPlaces }), loadFailedText)).records
}

import { text } from '../../base/readers'
import { KeptQuestion } from '../../common/loading/KeptQuestion'
import { apiGet } from '../../net/api'
import { askFrom, type MapPlace } from '../place'
import { readSpotDetail } from './spotDetail'

/** The phone keeps the last 20 spots, which then open without a network. */
export const spotDetails = new KeptQuestion('spot', text, readSpotDetail, 20)

export function fetchSpotDetail(place: MapPlace, signal: AbortSignal) {
  const question = { waterSpotId: place.id, ...askFrom(place), sourceType: place.sourceType ?? 0 }
  return spotDetails.ask(place.id, apiGet('/v1/water/spotDetail', question, { signal }), '详情加载失败')
}

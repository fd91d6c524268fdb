/*
 * Asks the server for one spot and keeps the answers on the phone, passing each request's outcome
 * to the dangers known for that position.
 */
import { text } from '../../base/readers'
import { KeptQuestion } from '../../common/loading/KeptQuestion'
import { latestDangers } from '../../location/latestDangers'
import { apiGet } from '../../net/api'
import { askFrom, type MapPlace } from '../place'
import { readSpotDetail } from './spotDetail'

/** The phone keeps the last 20 spots, which then open without a network. */
export const spotDetails = new KeptQuestion('spot', text, readSpotDetail, 20)

export function fetchSpotDetail(place: MapPlace, signal: AbortSignal) {
  // A place without a source type is asked for as 0. The kept answer goes by place.id alone.
  const question = { waterSpotId: place.id, ...askFrom(place), sourceType: place.sourceType ?? 0 }
  const call = apiGet('/v1/water/spotDetail', question, { signal })
  return latestDangers.learnFrom(spotDetails.ask(place.id, call, '详情加载失败'), place.position)
}

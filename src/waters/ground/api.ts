/*
 * Asks the server for a fishing ground's details and keeps the answer, so that the last one can be
 * found again without a network.
 */
import { text } from '../../base/readers'
import { KeptQuestion } from '../../common/loading/KeptQuestion'
import { apiGet } from '../../net/api'
import { askFrom, type MapPlace } from '../place'
import { readFishingGround } from './fishingGround'

const grounds = new KeptQuestion('fishingGround', text, readFishingGround, 50)

export function fetchFishingGround(place: MapPlace, signal: AbortSignal) {
  const question = { spotBusinessId: place.id, ...askFrom(place) }
  const call = apiGet('/v1/water/spotBusinessDetailWater', question, { signal })
  // The answer is filed under the id alone; what askFrom adds to the question plays no part in
  // finding it.
  return grounds.ask(place.id, call, '钓场详情加载失败')
}

/** The last answer about it, which the phone has kept. */
export const findLastGround = grounds.known

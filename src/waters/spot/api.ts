import { named, record, text, wholeNumber } from '../../base/values'
import { KeptQuestion } from '../../common/loading/KeptQuestion'
import { apiGet } from '../../net/api'
import { askFrom, type MapPlace } from '../place'
import { readSpotDetail } from './spotDetail'

/** So many spots open without a network. */
export const spotDetails = new KeptQuestion('spot', text, readSpotDetail, 20)

const readSource = record({
  sourceType: named(['sourceType', 'source_type', 'sourceTypeValue'], wholeNumber),
})

export function fetchSpotDetail(place: MapPlace, signal: AbortSignal) {
  const { sourceType = 0 } = readSource(place.properties) ?? {}
  const question = { waterSpotId: place.id, ...askFrom(place), sourceType }
  return spotDetails.ask(place.id, apiGet('/v1/water/spotDetail', question, { signal }), '详情加载失败')
}

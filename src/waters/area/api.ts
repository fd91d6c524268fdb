import { listOrNone, oneOf, optional, record, text } from '../../base/readers'
import { readCatchSummary } from '../../caught/catchSummary'
import { KeptQuestion } from '../../common/loading/KeptQuestion'
import { latestDangers } from '../../location/latestDangers'
import { apiGet } from '../../net/api'
import { askFrom, type MapPlace } from '../place'
import { type CatchOrder, readAreaCatchStatistics, readHotSpots } from './areaCatches'
import { readWaterDetail } from './waterDetail'

/** How many waters open without a network. */
const most = 20

export const waterDetails = new KeptQuestion('water', text, readWaterDetail, most)
export const hotSpots = new KeptQuestion('waterSpots', text, readHotSpots, most)
export const areaStatistics = new KeptQuestion('waterStatistics', text, readAreaCatchStatistics, most)

/** Which of a water's catches a list shows. */
export interface CatchFilter {
  waterId: string
  order: CatchOrder
  /** Missing for all species. */
  fishId?: string
}

const readFilter = record({
  waterId: text,
  order: oneOf<CatchOrder>('latest', 'popular', 'bigfish'),
  fishId: optional(text),
})
export const areaCatches = new KeptQuestion(
  'waterCatches',
  readFilter,
  listOrNone(readCatchSummary, 50),
  most,
)

const orderTypes: Record<CatchOrder, string> = { latest: '1', popular: '2', bigfish: '3' }

export function fetchWaterDetail(place: MapPlace, signal: AbortSignal) {
  const call = apiGet('/v1/water/detail', { waterId: place.id, ...askFrom(place) }, { signal })
  return latestDangers.learnFrom(waterDetails.ask(place.id, call, '详情加载失败'))
}

export const fetchHotSpots = (place: MapPlace, signal: AbortSignal) =>
  hotSpots.ask(
    place.id,
    apiGet('/v1/water/waterAreaHotSpotList', { waterId: place.id, ...askFrom(place) }, { signal }),
    '钓点加载失败',
  )

export const fetchAreaCatches = (filter: CatchFilter, signal: AbortSignal) => {
  const { waterId, order, fishId } = filter
  const fields = { waterId, type: orderTypes[order], ...(fishId && { fishId }) }
  return areaCatches.ask(filter, apiGet('/v1/water/waterAreaCatchList', fields, { signal }), '渔获加载失败')
}

export const fetchAreaStatistics = (waterId: string, signal: AbortSignal) =>
  areaStatistics.ask(
    waterId,
    apiGet('/v1/water/waterAreaCatchData', { waterId }, { signal }),
    '数据分析加载失败',
  )

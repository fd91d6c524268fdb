/*
 * Asks the server for the detail, spots, catches and statistics of a water, and keeps the answers
 * on the phone. Each fetch passes its request to a KeptQuestion under a key, and the same key
 * finds the kept answer later. Spots and statistics are kept by water, catches by the whole
 * filter, and details by water and rough position.
 */
import { closedWaters } from '../../banZones/closedWaters'
import { listOrNone, oneOf, optional, record, text } from '../../base/readers'
import { readCatchSummary } from '../../caught/catchSummary'
import { KeptQuestion } from '../../common/loading/KeptQuestion'
import type { Known } from '../../common/loading/LoadState'
import { latestDangers } from '../../location/latestDangers'
import { apiGet } from '../../net/api'
import { forOwnServer } from '../../platform/deployment'
import { closedTag } from '../../shared/season'
import { tagsToday } from '../closedTag'
import { askFrom, type MapPlace } from '../place'
import { type CatchOrder, readAreaCatchStatistics, readHotSpots } from './areaCatches'
import { readWaterDetail, type WaterDetail, withoutToday } from './waterDetail'

/** How many waters open without a network. */
const most = 20

const waterDetails = new KeptQuestion('water', text, readWaterDetail, most)
export const hotSpots = new KeptQuestion('waterSpots', text, readHotSpots, most)
export const areaStatistics = new KeptQuestion('waterStatistics', text, readAreaCatchStatistics, most)

/** Which of a water's catches a list shows. */
export interface CatchFilter {
  waterId: string
  order: CatchOrder
  /** Missing for all species. */
  fishId?: string
}

/**
 * Describes the key of a kept catch list. Each order and species has a list of its own, so one
 * never stands in for another.
 */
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

/**
 * The Record type demands a code for each order.
 */
const orderTypes: Record<CatchOrder, string> = { latest: '1', popular: '2', bigfish: '3' }

/** A long river is closed, high or stormy at one place and not at another: its id, and to ten kilometres where. */
const partOfWater = ({ id, position: { lat, lng } }: MapPlace) => `${id} ${lat.toFixed(1)} ${lng.toFixed(1)}`

/**
 * The key has the position to one decimal: 30.26 and 120.04 become "30.3 120.0" after the id.
 * Places that round alike share an answer. The answer also passes through latestDangers, which
 * learns from it.
 */
export function fetchWaterDetail(place: MapPlace, signal: AbortSignal) {
  const { lat, lng } = place.position
  const question = { waterId: place.id, ...askFrom(place), ...forOwnServer({ placeLat: lat, placeLon: lng }) }
  const call = apiGet('/v1/water/detail', question, { signal })
  return latestDangers.learnFrom(waterDetails.ask(partOfWater(place), call, '详情加载失败'))
}

/** Of another part of a river the phone tells only what holds for all of it. */
export async function knownWater(place: MapPlace): Promise<Known<WaterDetail> | undefined> {
  const here = await waterDetails.known(partOfWater(place))
  if (here) return here
  // Accepts any part of the same water by comparing the first word of its key, so an id must not
  // contain a space.
  const elsewhere = await waterDetails.known(place.id, part => part.split(' ')[0] === place.id)
  // Only a water drawn as a line differs from part to part. For any other the answer is returned
  // as it is, and so is undefined when nothing was kept.
  if (!elsewhere?.value.geometry?.type.endsWith('LineString')) return elsewhere
  // Awaited before onPart, which cannot wait itself and works out the tags for this position.
  await closedWaters.recall()
  return { ...elsewhere, value: onPart(elsewhere.value, place) }
}

/**
 * Drops the dangers and the closed tag, which told of the other part, and sets the position and
 * address of this one. tagsToday then gets the remaining tags together with the new position.
 */
const onPart = (detail: WaterDetail, { position, address }: MapPlace): WaterDetail => ({
  ...withoutToday(detail),
  dangers: undefined,
  position,
  address,
  tags: tagsToday(
    detail.tags.filter(tag => tag !== closedTag),
    position,
  ),
})

export const fetchHotSpots = (place: MapPlace, signal: AbortSignal) =>
  hotSpots.ask(
    place.id,
    apiGet('/v1/water/waterAreaHotSpotList', { waterId: place.id, ...askFrom(place) }, { signal }),
    '钓点加载失败',
  )

/**
 * Without a species the field is left out of the request altogether. The filter itself, not the
 * fields sent, is the key.
 */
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

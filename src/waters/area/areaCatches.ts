/*
 * Describes how the server's answers about spots and catches are read. Each plain object maps a
 * field to its reader; record turns it into a reader for the whole, and RecordOf derives the type
 * from it, so shape and type cannot drift apart.
 */
import { gcj02, positionUnder } from '../../base/coordinates'
import {
  flat,
  listOf,
  listOrNone,
  map,
  named,
  number,
  optional,
  orElse,
  type RecordOf,
  record,
  recordOrNone,
  tagTexts,
  text,
  yesNo,
} from '../../base/readers'
import { measure } from '../../caught/catchSummary'
import { catchTime } from '../../caught/catchTime'
import { dash } from '../../common/format'
import { picture } from '../../common/imageUrl'
import { fromKilometresIfKnown } from '../../common/units'

/**
 * Where several names are listed, the server may send the value under any of them. Fields with
 * orElse always have a value, so the cards can use them directly; optional ones may be undefined
 * and need a check, as the id does before a spot is opened.
 */
const hotSpot = {
  id: optional(named(['id', 'waterSpotId', 'spotId', 'water_spot_id'], text)),
  name: orElse(text, '未命名钓点'),
  address: optional(text),
  distance: fromKilometresIfKnown,
  species: named('fishList', orElse(tagTexts, [])),
  tags: named('tagList', orElse(tagTexts, [])),
  isHot: named('hot', orElse(yesNo, false)),
  position: optional(
    flat(positionUnder(gcj02, ['lat', 'latitude', 'centerLat'], ['lon', 'lng', 'longitude', 'centerLon'])),
  ),
  photo: named('pic', optional(picture)),
  /** Catches of the last seven days. */
  sevenNum: orElse(number, 0),
  /** As the page of the spot asks for it. */
  sourceType: named(['sourceType', 'source_type', 'sourceTypeValue'], orElse(number, 1)),
}

/** One of the best places to fish a water. */
export type HotSpot = RecordOf<typeof hotSpot>
export const readHotSpots = listOrNone(record(hotSpot))

/** Newest, most praised, or only great fish. */
export const catchOrders = { latest: '最新发布', popular: '最多点赞', bigfish: '只看大物' }
/**
 * A further order also needs a code in orderTypes and a place in readFilter, or it can be neither
 * asked for nor read back.
 */
export type CatchOrder = keyof typeof catchOrders

const species = { fishName: orElse(text, '未知鱼种'), total: orElse(number, 0) }
/**
 * The label is made ready for display: "5" becomes "5月".
 */
const month = {
  label: named(
    'month',
    map(orElse(text, dash), name => `${name}月`),
  ),
  count: named('num', orElse(number, 0)),
}
/**
 * One of the heaviest catches. A missing name of fish or angler is replaced by words, while a
 * missing weight, time or photo stays undefined.
 */
const topCatch = {
  id: optional(text),
  fishName: orElse(text, '未知鱼种'),
  /** Kilograms. */
  weight: named('fishWeight', optional(measure)),
  isWeightEstimated: named('fishWeightEs', optional(yesNo)),
  nickName: orElse(text, '匿名钓友'),
  fishTime: optional(catchTime),
  photo: named('fishPic', optional(picture)),
}

/**
 * A missing list becomes an empty one, so the three can be walked through without a check.
 */
const areaCatchStatistics = {
  /** Of the last thirty days. */
  species: named('nearbyThirtyDayList', orElse(listOf(record(species)), [])),
  months: named('nearbySixMonthList', orElse(listOf(record(month)), [])),
  heaviest: named('top3WeightList', orElse(listOf(record(topCatch), 3), [])),
}

export type AreaCatchStatistics = RecordOf<typeof areaCatchStatistics>
export type TopWeightCatch = RecordOf<typeof topCatch>
export const readAreaCatchStatistics = recordOrNone(areaCatchStatistics)

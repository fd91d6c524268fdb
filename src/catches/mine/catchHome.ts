/*
 * Reads the server's home answer and turns it into what the page shows. The record below gives the
 * server's fields their names here, and its type is CatchHome. From that, totalsOf makes the
 * figures and bestCatchOf the heaviest catch; both look for that catch in the recent list by its
 * id, because the list tells more about it than the totals do.
 */
import { named, number, optional, orElse, type RecordOf, record, text, wholeNumber } from '../../base/readers'
import {
  type CatchSummary,
  estimateMark,
  measure,
  readCatchSummaries,
  weightDecimals,
} from '../../caught/catchSummary'
import { picture } from '../../common/imageUrl'

/**
 * Everything is optional or has a default, so one missing figure doesn't cost the others.
 */
const catchHome = {
  catchCount: named('fishingNum', optional(wholeNumber)),
  speciesCount: named('fishNum', optional(wholeNumber)),
  spotCount: named('spotNum', optional(wholeNumber)),
  /** Of the heaviest fish, in kilograms. */
  maxWeight: optional(number),
  bestId: named('maxCatchRecordId', optional(text)),
  bestName: named('maxCatchFishName', optional(text)),
  bestPhoto: named('maxCatchFishImage', optional(picture)),
  /** The last caught first. The heaviest stands at the end when it is older. */
  recent: named('latelyList', orElse(readCatchSummaries, [])),
}

/** Totals of all that the user has caught, and the latest catches. */
export type CatchHome = RecordOf<typeof catchHome>
export const readCatchHome = record(catchHome)

export interface CatchTotal {
  kind: 'weight' | 'catches' | 'species' | 'spots'
  label: string
  value?: number
  unit: string
  /** Digits behind the point. */
  decimals: number
}

/**
 * The default lets the page draw its figures before there is an answer: same kinds, labels and
 * units, but no values.
 */
export function totalsOf(home: Partial<CatchHome> = {}): CatchTotal[] {
  const { maxWeight, catchCount, speciesCount, spotCount } = home
  // Only the listed catch tells whether its weight was estimated; the totals have no field for it.
  const label = `${estimateMark(heaviestIn(home)?.isWeightEstimated)}最大单尾`
  return [
    { kind: 'weight', label, value: maxWeight, unit: 'kg', decimals: weightDecimals(maxWeight) },
    { kind: 'catches', label: '累计渔获', value: catchCount, unit: '条', decimals: 0 },
    { kind: 'species', label: '已解锁鱼种', value: speciesCount, unit: '种', decimals: 0 },
    { kind: 'spots', label: '钓点足迹', value: spotCount, unit: '个', decimals: 0 },
  ]
}

/**
 * Finds nothing when the list has no catch with that id, so callers need something to fall back
 * on.
 */
const heaviestIn = ({ bestId, recent }: Partial<CatchHome>) => recent?.find(({ id }) => id === bestId)

export interface BestCatch {
  id?: string
  /** Kilograms. */
  weight: number
  /**
   * Missing also when the catch isn't in the recent list.
   */
  isEstimated?: boolean
  fishName: string
  photo?: string
  place?: string
}

/** Missing until something was weighed. */
export function bestCatchOf(home: CatchHome): BestCatch | undefined {
  // A weight of 0 counts as not weighed, so there is no best catch then.
  const weight = measure(home.maxWeight)
  if (weight === undefined) return undefined
  // Name and photo fall back to those beside the totals. The place has no such second source and
  // stays missing.
  const listed = heaviestIn(home)
  return {
    id: home.bestId,
    weight,
    isEstimated: listed?.isWeightEstimated,
    fishName: listed?.fishName ?? home.bestName ?? '神秘大鱼',
    photo: listed?.photo ?? home.bestPhoto,
    place: listed && placeOf(listed),
  }
}

/** "厦门市·思明区" */
export const placeOf = ({ city, district }: CatchSummary) =>
  [city, district].filter(Boolean).join('·') || '未知位置'

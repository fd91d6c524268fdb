import {
  eachOnce,
  listOf,
  map,
  named,
  number,
  optional,
  type RecordOf,
  record,
  text,
  yesNo,
} from '../base/readers'
import { picture } from '../common/imageUrl'
import { catchTime } from './catchTime'

/** A weight, a length or how many fish, with at most three decimals. The server writes 0 where it isn't known. */
export const measure = map(number, value => (value > 0 && Number(value.toFixed(3))) || undefined)

/** Decimals for a weight: more for small fish, so that it never reads 0, and for what was weighed to 10 g. */
export function weightDecimals(kilograms = 0): number {
  if (kilograms > 0 && kilograms < 0.1) return Math.ceil(-Math.log10(kilograms))
  return Number.isInteger(Math.round(kilograms * 100) / 10) ? 1 : 2
}

/** "3.1", "0.03" */
export const weightText = (kilograms: number) => kilograms.toFixed(weightDecimals(kilograms))

/** Stands before a measure that nobody has taken. */
export const estimateMark = (isEstimated?: boolean) => (isEstimated ? '预估' : '')

const catchSummary = {
  id: text,
  photo: named('fishPic', optional(picture)),
  fishName: optional(text),
  /** How many fish. */
  count: named('fishNum', optional(measure)),
  /** Kilograms. */
  weight: named('fishWeight', optional(measure)),
  isWeightEstimated: named('fishWeightEs', optional(yesNo)),
  /** Centimetres. */
  length: named('fishLength', optional(measure)),
  isLengthEstimated: named('fishLengthEs', optional(yesNo)),
  address: optional(text),
  /** Whether others may see the place. */
  showLocation: named('addressOpen', optional(yesNo)),
  city: named('cityName', optional(text)),
  district: named('adName', optional(text)),
  /** When it was caught, and when it was published. */
  fishTime: optional(catchTime),
  createTime: optional(catchTime),
  content: optional(text),
  nickName: optional(text),
  avatarUrl: optional(picture),
  /** The angler's level and home. */
  level: named('usersLeve', optional(number)),
  userCity: named('userCityName', optional(text)),
  praiseNum: optional(number),
  praised: named(['praise', 'isPraise'], optional(yesNo)),
  commentNum: optional(number),
}

/** A catch as lists show it: of a water, a spot, a species, a report or the user's own. Each tells some of it. */
export type CatchSummary = RecordOf<typeof catchSummary>
export const readCatchSummary = record(catchSummary)
export const readCatchSummaries = eachOnce(listOf(readCatchSummary), ({ id }) => id)

import { gcj02, isValidPosition } from '../../common/coordinates'
import {
  listOf,
  map,
  named,
  number,
  optional,
  type Reader,
  type RecordOf,
  record,
  text,
  yesNo,
} from '../../common/values'
import { measure, picture } from '../catchSummary'
import { catchTime } from '../catchTime'
import { readCatchWeather } from './catchWeather'

/** Old catches have "NULL" where somebody left a field empty. */
const words: Reader<string> = value => {
  const read = text(value)
  return read?.toLowerCase() === 'null' ? undefined : read
}
const someWords = optional(words)

const catchDetail = {
  id: named(['id', 'catchId'], words),
  /** What the angler wrote. */
  content: someWords,
  photos: named('picList', optional(listOf(map(words, picture), 50))),
  city: someWords,
  inCity: someWords,
  address: someWords,
  lat: optional(number),
  lng: named('lon', optional(number)),
  createTime: optional(catchTime),
  usersId: someWords,
  nickName: someWords,
  avatarUrl: optional(map(words, picture)),
  followed: named('isAttention', optional(map(number, value => value === 1))),
  praiseNum: optional(number),
  praised: named('isPraise', optional(yesNo)),
  commentNum: optional(number),
  fishId: someWords,
  fishName: someWords,
  fishImage: optional(map(words, picture)),
  /** Centimetres. */
  fishLength: optional(measure),
  /** Kilograms. */
  fishWeight: optional(measure),
  awardContent: someWords,
  baseAwardContent: someWords,
  released: named('release', optional(yesNo)),
  weather: optional(readCatchWeather),
}
/** A published catch with all that its page shows. */
export type CatchDetail = RecordOf<typeof catchDetail>
export const readCatchDetail = record(catchDetail)

/** As `community/anglers` knows him. */
export const authorOf = ({ usersId = '', followed }: CatchDetail) => ({ id: usersId, followed })

export const placeText = ({ address, inCity, city }: CatchDetail) => address ?? inCity ?? city

/** Missing where the angler hides it. */
export function positionOf({ lat, lng }: Pick<CatchDetail, 'lat' | 'lng'>) {
  const position = lat !== undefined && lng !== undefined && gcj02(lat, lng)
  return position && isValidPosition(position) ? position : undefined
}

/** What the catch earned, in lines that take turns. */
export const awardTexts = ({ awardContent, baseAwardContent }: CatchDetail) =>
  [awardContent, baseAwardContent].filter(line => line !== undefined)

import { nearestHour } from '../../base/chinaTime'
import { readGcj02 } from '../../base/coordinates'
import {
  flat,
  listOf,
  map,
  named,
  number,
  optional,
  type RecordOf,
  record,
  tagTexts,
  text,
  yesNo,
} from '../../base/readers'
import { toldTime } from '../../caught/catchTime'
import { isSameDay } from '../../common/days'
import { picture } from '../../common/imageUrl'
import { toldFields } from '../drafts/publishedCatch'
import { readCatchWeather } from './catchWeather'

const catchDetail = {
  ...toldFields,
  id: named(['id', 'catchId'], text),
  photos: named('picList', optional(listOf(picture, 50))),
  city: optional(text),
  inCity: optional(text),
  address: optional(text),
  /** Missing where the angler hides it. */
  position: optional(flat(readGcj02)),
  createTime: optional(toldTime),
  usersId: optional(text),
  nickName: optional(text),
  avatarUrl: optional(picture),
  isStaff: named('usersAdmin', optional(yesNo)),
  followed: named('isAttention', optional(map(number, value => value === 1))),
  praiseNum: optional(number),
  praised: named('isPraise', optional(yesNo)),
  commentNum: optional(number),
  fishId: optional(text),
  fishName: optional(text),
  fishImage: optional(picture),
  awardContent: optional(text),
  baseAwardContent: optional(text),
  /** Nobody but its author sees it. */
  isPrivate: optional(yesNo),
  /** Why an admin wants that. */
  withheldFor: optional(text),
  weather: optional(readCatchWeather),
}
/** A published catch with all that its page shows. */
export type CatchDetail = RecordOf<typeof catchDetail>
export const readCatchDetail = record(catchDetail)

/** As `community/anglers` knows him. */
export const authorOf = ({ usersId = '', followed }: CatchDetail) => ({ id: usersId, followed })

export const placeText = ({ address, inCity, city }: CatchDetail) => address ?? inCity ?? city

/** The day of the hour whose weather is shown, unless the catch was published on it. */
export function dayOfWeather({ fishTime, createTime }: Pick<CatchDetail, 'fishTime' | 'createTime'>) {
  const hour = fishTime === undefined ? undefined : nearestHour(fishTime)
  const isKnown = hour && createTime instanceof Date && isSameDay(hour, createTime)
  return isKnown ? undefined : hour
}

/** What the catch earned, in lines that take turns. */
export const awardTexts = ({ awardContent, baseAwardContent }: CatchDetail) =>
  tagTexts([awardContent, baseAwardContent]) ?? []

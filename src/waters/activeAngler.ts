import {
  eachOnce,
  listOf,
  named,
  number,
  optional,
  type RecordOf,
  record,
  text,
  wholeNumber,
  yesNo,
} from '../base/readers'
import { picture } from '../common/imageUrl'

const activeAngler = {
  id: named('usersId', text),
  nickName: optional(text),
  avatarUrl: optional(picture),
  level: named('usersLeve', optional(wholeNumber)),
  /** Fish that he caught there in the last thirty days. */
  catchNum: optional(number),
  followed: named('attention', optional(yesNo)),
}

/** Who fished lately at a water or spot. */
export type ActiveAngler = RecordOf<typeof activeAngler>

/** What waters and spots tell of their visitors, under the server's names. */
export const visitors = {
  anglers: named('activeFriendList', optional(eachOnce(listOf(record(activeAngler)), ({ id }) => id))),
  newest: named(
    'newData',
    optional(record({ peopleCount: optional(wholeNumber), picList: optional(listOf(picture)) })),
  ),
}

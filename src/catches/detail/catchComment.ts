import {
  listOf,
  named,
  optional,
  orElse,
  type RecordOf,
  record,
  text,
  wholeNumber,
  yesNo,
} from '../../base/readers'
import { picture } from '../../common/imageUrl'
import { listPage } from '../../common/loading/listPage'
import { toldTime } from '../../fish/catchTime'

const said = {
  content: optional(text),
  createTime: optional(toldTime),
  nickname: named(['usersNickname', 'nickName'], optional(text)),
  avatar: named(['usersAvatar', 'avatarUrl'], optional(picture)),
  inCity: optional(text),
}
const reply = { ...said, remindUserNickname: optional(text) }

const comment = {
  ...said,
  id: text,
  usersId: optional(text),
  praiseNum: named(['praise', 'praiseNum'], orElse(wholeNumber, 0)),
  praised: named('isPraise', optional(yesNo)),
  replies: named(['subList', 'commentPlazaPost'], orElse(listOf(record(reply)), [])),
}
export type CatchComment = RecordOf<typeof comment>
/** An answer to a comment. It has no id: whoever answers it answers the comment above. */
export type CommentReply = RecordOf<typeof reply>

export const readCommentPage = listPage(record(comment))

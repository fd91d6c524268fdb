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
import { toldTime } from '../../caught/catchTime'
import { picture } from '../../common/imageUrl'
import { listPage } from '../../common/loading/listPage'

const said = {
  content: optional(text),
  createTime: optional(toldTime),
  usersId: optional(text),
  nickname: named(['usersNickname', 'nickName'], optional(text)),
  avatar: named(['usersAvatar', 'avatarUrl'], optional(picture)),
  isStaff: named('usersAdmin', optional(yesNo)),
  inCity: optional(text),
}
const reply = { ...said, remindUserNickname: optional(text) }

const comment = {
  ...said,
  id: text,
  praiseNum: named(['praise', 'praiseNum'], orElse(wholeNumber, 0)),
  praised: named('isPraise', optional(yesNo)),
  replies: named(['subList', 'commentPlazaPost'], orElse(listOf(record(reply)), [])),
}
export type CatchComment = RecordOf<typeof comment>
/** An answer to a comment. It has no id: what answers it stands below the same comment. */
export type CommentReply = RecordOf<typeof reply>

/** What the user's own words answer. */
export interface AnsweredWords {
  /** The comment below which they stand. */
  comment: CatchComment
  /** To whom they speak: the comment's author, or that of an answer to it. */
  by: Pick<CommentReply, 'usersId' | 'nickname'>
}

export const readCommentPage = listPage(record(comment))

import {
  anyRecord,
  anyText,
  listOf,
  map,
  optional,
  orElse,
  type Reader,
  type RecordOf,
  record,
  text,
  textOrEmpty,
  wholeNumber,
  yesNo,
} from '../../base/readers'
import { absoluteImageUrl } from '../../common/imageUrl'
import { listPage } from '../../common/loading/listPage'

/** A ticket, or a reply to one. */
export interface TicketRecord {
  id: string
  status: number
  isStaff: boolean
  /** Seconds since 1970. */
  createTime: number
  content: string
  avatarUrl: string
  nickName: string
  pictures: string[]
  replies: TicketRecord[]
}

const readPicture: Reader<string> = map(
  value => {
    const fields = anyRecord(value)
    if (fields) return text(fields.pic ?? fields.url)
    return typeof value === 'string' ? text(value) : undefined
  },
  address => absoluteImageUrl(address),
)

const readFields = record({
  id: textOrEmpty,
  status: orElse(wholeNumber, 0),
  usersAdmin: orElse(wholeNumber, 0),
  createTime: orElse(wholeNumber, 0),
  content: orElse(anyText, ''),
  usersAvatarUrl: textOrEmpty,
  usersNickName: orElse(text, '匿名用户'),
  picList: orElse(listOf(readPicture), []),
  subList: orElse(
    listOf(value => readTicket(value)),
    [],
  ),
})

export const readTicket: Reader<TicketRecord> = map(
  readFields,
  ({ usersAdmin, usersAvatarUrl, usersNickName, picList, subList, ...rest }) => ({
    ...rest,
    isStaff: usersAdmin === 1,
    avatarUrl: usersAvatarUrl,
    nickName: usersNickName,
    pictures: picList,
    replies: subList,
  }),
)

const ownTicket = {
  id: text,
  status: orElse(wholeNumber, 0),
  createTime: orElse(wholeNumber, 0),
  isCorrection: orElse(yesNo, false),
  content: orElse(anyText, ''),
  /** Missing until there is one. */
  lastReply: optional(text),
}

/** A ticket or a correction as its author finds it again. */
export type OwnTicket = RecordOf<typeof ownTicket>
export const readOwnTickets = listPage(record(ownTicket))

const statusWords: Record<number, string> = { 1: '处理中', 2: '已关闭' }
export const ticketStatusText = (status: number) => statusWords[status] ?? '待处理'

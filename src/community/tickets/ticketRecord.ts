/*
 * Turns the server's answer into a TicketRecord, with replies read by the same reader as the
 * ticket that holds them. readFields checks the raw fields and puts defaults in place of unusable
 * ones, then readTicket renames them for the views.
 */
import {
  anyRecord,
  anyText,
  listOf,
  map,
  orElse,
  type Reader,
  record,
  text,
  textOrEmpty,
  wholeNumber,
} from '../../base/readers'
import { absoluteImageUrl } from '../../common/imageUrl'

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

/**
 * A picture comes as a plain address or as an object. In an object url counts only if pic is null
 * or missing; an empty pic does not fall back to it.
 */
const readPicture: Reader<string> = map(
  value => {
    const fields = anyRecord(value)
    if (fields) return text(fields.pic ?? fields.url)
    return typeof value === 'string' ? text(value) : undefined
  },
  address => absoluteImageUrl(address),
)

/**
 * The arrow function around readTicket puts off its use until a list is read. Named directly, the
 * constant would be used before it is set, and loading the module would throw.
 */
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

/**
 * Only a usersAdmin of 1 makes a staff member; a missing value reads as 0 and gives false.
 */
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

const statusWords: Record<number, string> = { 1: '处理中', 2: '已关闭' }
/**
 * A status outside the table, such as the default 0, reads as waiting.
 */
export const ticketStatusText = (status: number) => statusWords[status] ?? '待处理'

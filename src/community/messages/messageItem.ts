/*
 * Turns loose server records into messages and finds the ticket that one leads to. Readers fill
 * the gaps first, so the later functions work on known types. A message must first prove to be
 * about a ticket; only then is an id looked for.
 */
import {
  anyRecord,
  map,
  optional,
  orElse,
  type RecordOf,
  record,
  text,
  textOrEmpty,
  wholeNumber,
} from '../../base/readers'
import { listPage } from '../../common/loading/listPage'

const readRoute = record({
  routeName: textOrEmpty,
  id: optional(text),
})

/**
 * Everything but the id has a substitute or may be absent, so a thin record still shows. A missing
 * status becomes 0, which counts as unread.
 */
const fields = {
  id: text,
  title: orElse(text, '系统消息'),
  content: orElse(text, '暂无内容'),
  /** Seconds since 1970. */
  createTime: orElse(wholeNumber, 0),
  status: orElse(wholeNumber, 0),
  businessType: optional(wholeNumber),
  url: textOrEmpty,
  payload: textOrEmpty,
  messageRoute: optional(
    map(anyRecord, ({ routeName, params }) => readRoute({ routeName, id: anyRecord(params)?.id })),
  ),
}

export type MessageItem = RecordOf<typeof fields>
export const readMessage = record(fields)

export const readMessagePage = listPage(readMessage)

export const isUnread = ({ status }: Pick<MessageItem, 'status'>) => status === 0

const ticketNotice = 14

const isAboutTicket = ({ businessType, messageRoute, url }: MessageItem) =>
  businessType === ticketNotice ||
  messageRoute?.routeName.toLowerCase() === 'ticketdetail' ||
  url.toLowerCase().includes('/ticket/detail')

/** The ticket to which a message leads; most lead nowhere. */
export function ticketIdOf(message: MessageItem): string | undefined {
  if (!isAboutTicket(message)) return undefined
  const { messageRoute, url, payload } = message
  // The payload comes last and must be digits only: '123' is taken, '12a3' is not.
  return messageRoute?.id ?? idInAddress(url) ?? (/^\d+$/.test(payload) ? payload : undefined)
}

/**
 * From `detail?from=a&id=7#top` the split leaves `from=a&id=7#top`, cutting at '#' leaves
 * `from=a&id=7`, and the result is '7'. An address without '?' has no query and gives undefined.
 */
function idInAddress(url: string): string | undefined {
  const [, query] = url.split('?')
  return text(new URLSearchParams(query?.split('#')[0]).get('id'))
}

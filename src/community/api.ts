import { optional, orElse, record, text, textOrEmpty, wholeNumber } from '../base/readers'
import { KeptQuestion } from '../common/loading/KeptQuestion'
import { PlainQuestion } from '../common/loading/PlainQuestion'
import { fetchDone } from '../net/answer'
import { apiGet, apiRequest } from '../net/api'
import { forOwnServer } from '../platform/deployment'
import { logWarning } from '../platform/log'
import { readMessagePage } from './messages/messageItem'
import { readTicket } from './tickets/ticketRecord'

const readArticle = orElse(record({ title: optional(text), content: textOrEmpty }), { content: '' })

const articles = new KeptQuestion('article', wholeNumber, readArticle, 10, { forEverybody: true })

const articleFailed = '加载失败，请稍后重试'

/** Fails with words for the reader, whatever the reason was. */
export const fetchArticle = (id: number, signal: AbortSignal) =>
  articles.ask(id, apiGet(`/v1/news/detail/${id}`, {}, { signal }), articleFailed).catch(error => {
    if (!signal.aborted) logWarning(`文章详情加载失败: ${id}`, error)
    throw new Error(articleFailed)
  })

export const findLastArticle = articles.known

/** Tells the server that somebody reads the guide to quick records. It has nothing to answer. */
export const reportGuideOpened = () =>
  apiGet('/v1/news/getGuideInfo').catch(error => logWarning('引导信息请求失败', error))

const messages = new KeptQuestion('messages', wholeNumber, readMessagePage, 5)

export const fetchMessagePage = (currentPage: number, signal: AbortSignal) =>
  messages.ask(
    currentPage,
    apiGet('/v1/users/pageMessage', { currentPage, messageType: 0 }, { signal }),
    '获取消息列表失败',
  )

export const findLastMessagePage = messages.known

const unread = new PlainQuestion('unreadMessages', record({ status0: wholeNumber }))

export const fetchUnreadMessageCount = async (): Promise<number> =>
  (await unread.ask(apiGet('/v1/users/unreadMessageListNum'), '获取消息未读数失败')).status0

/** As the phone heard of it last. */
export const findLastUnreadCount = async () => (await unread.known())?.value.status0

/** Without an id, all. */
export const markMessageRead = (id = '') =>
  fetchDone(apiGet('/v1/users/readMessage', { id }), '标记消息已读失败')

const tickets = new KeptQuestion('ticket', text, readTicket, 20)

export const fetchTicketDetail = (id: string, signal: AbortSignal) =>
  tickets.ask(id, apiGet('/v1/ticket/getTicketDetail', { id }, { signal }), '获取工单详情失败')

export const findLastTicket = tickets.known

interface NewTicket {
  /** The ticket that it replies to, or 0. */
  pid: string
  content: string
  pictures: readonly string[]
  systemInfo?: string
  /** The same for each time that this is sent. */
  draftId: string
}

export const saveTicket = ({ pictures, draftId, ...ticket }: NewTicket) => {
  const form = { ...ticket, urls: pictures.join(','), videos: '', ...forOwnServer({ draftId }) }
  return fetchDone(apiRequest('/v1/ticket/saveTicket', form), '提交失败，请稍后重试')
}

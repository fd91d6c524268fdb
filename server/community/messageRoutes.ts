/*
 * Lets signed-in users page through their messages, count the unread ones and mark them as read.
 * The routes hand the id of the signed-in user to Messages, which does the reading and writing,
 * and messageAnswer turns each row into the form that the phone gets.
 */
import { pageAnswer, seconds } from '../answers'
import type { ServerParts } from '../api'
import type { Message } from './messages'

const pageSize = 10
const ticketNotice = 14

/** The message centre. */
export function messageRoutes({ api, messages }: ServerParts) {
  api.get('/v1/users/pageMessage', { signedIn: true }, ({ params, user }) => {
    const current = params.page()
    const { total } = messages.count(user.id)
    const records = messages.page(user.id, current, pageSize).map(messageAnswer)
    return pageAnswer(records, { current, size: pageSize, total })
  })

  api.get('/v1/users/unreadMessageListNum', { signedIn: true }, ({ user }) => ({
    status0: messages.count(user.id).unread,
  }))

  api.get('/v1/users/readMessage', { signedIn: true }, ({ params, user }) => {
    // An id that nobody can read must not mark them all.
    const all = params.text('id') === undefined
    // For markRead, undefined means all messages of the user. An id that is no whole number
    // becomes 0, which matches none, as the numbers of messages start at 1.
    messages.markRead(user.id, all ? undefined : (params.whole('id') ?? 0))
  })
}

const messageAnswer = ({ id, title, content, ticketId, isRead, createdAt }: Message) => ({
  id,
  title,
  content,
  type: 0,
  messageType: 0,
  url: '',
  status: isRead ? 1 : 0,
  createTime: seconds(createdAt),
  businessType: ticketId === undefined ? 0 : ticketNotice,
  payload: ticketId === undefined ? '' : String(ticketId),
  messageRoute:
    ticketId === undefined ? null : { routeName: 'TicketDetail', params: { id: String(ticketId) } },
})

/*
 * Lets users write to the support staff and read the answers. The handlers check and trim what the
 * phone sends and shape what goes back, while `Tickets` stores it and decides through `find` who
 * may open a ticket. `refuse` doesn't return, so whatever follows `?? refuse(…)` can count on a
 * value.
 */
import { ticketLimits } from '../../src/shared/formLimits'
import { serverCode } from '../../src/shared/serverCode'
import { refuse, seconds } from '../answers'
import type { ServerParts } from '../api'
import { ownPictures } from '../pictures/ownPictures'
import type { Ticket } from './tickets'

const { longest, photos: mostPictures } = ticketLimits
const longestSystemInfo = 2000

/** What users ask the support staff. Only they and the staff see it. */
export function ticketRoutes({ api, tickets, users }: ServerParts) {
  api.post('/v1/ticket/saveTicket', { signedIn: true, kind: 'words' }, ({ params, user }) => {
    const pid = params.whole('pid') ?? refuse('工单不存在')
    // `find` knows only tickets that the user may open, never replies, so threads stay one level
    // deep.
    const parentId = pid === 0 ? undefined : (tickets.find(pid, user)?.id ?? refuse('工单不存在'))
    const content = params.text('content') ?? ''
    // Surplus pictures are dropped silently, whereas content that is too long is refused.
    const pictures = ownPictures(params, 'urls').slice(0, mostPictures)
    if (content.length > longest) refuse(`内容最多${longest}个字`)
    if (content === '' && parentId === undefined) refuse('请填写问题描述')
    // Only replies get here with empty content; a picture is enough for them.
    if (content === '' && pictures.length === 0) refuse('请填写回复内容')
    const systemInfo = params.text('systemInfo')?.slice(0, longestSystemInfo)
    const draftId = params.text('draftId')
    tickets.add({ parentId, userId: user.id, content, pictures, systemInfo, draftId })
  })

  /** Whoever can't sign in, as the staff of the sample world, answers nobody. */
  api.get('/v1/ticket/isStaffed', () => tickets.staff().some(id => users.proofOf(id) !== undefined))

  const answer = ({ id, status, userId, content, pictures, createdAt }: Ticket) => {
    const writer = users.find(userId)
    return {
      id,
      status,
      content,
      picList: pictures,
      createTime: seconds(createdAt),
      usersAdmin: tickets.isStaff(userId) ? 1 : 0,
      usersAvatarUrl: writer?.avatarUrl ?? '',
      usersNickName: writer?.nickName ?? '',
    }
  }

  api.get('/v1/ticket/getTicketDetail', { signedIn: true }, ({ params, user }) => {
    // Ids start at 1, so a missing one, read as 0, finds nothing.
    const ticket = tickets.find(params.whole('id') ?? 0, user) ?? refuse('工单不存在', serverCode.gone)
    const replies = tickets.repliesTo(ticket.id).map(reply => ({ ...answer(reply), subList: [] }))
    return { ...answer(ticket), subList: replies }
  })
}

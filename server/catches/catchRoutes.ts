/*
 * Registers the calls that show, delete and award a single catch, and the drawing of catch
 * pictures. The calls that name a catch find it through `catchIn` as the asking user may see it,
 * so a catch hidden from him is refused like one that doesn't exist. Deleting means different
 * things: an author's catch goes with its photos, a draft is also barred from arriving later, and
 * an admin only takes another's catch from public view.
 */
import { dayOf } from '../../src/base/chinaTime'
import { writeFields } from '../../src/shared/catchFields'
import type { User } from '../account/users'
import { refuse, seconds, withMessage } from '../answers'
import type { ServerParts } from '../api'
import { optionLists } from '../community/options'
import type { Params } from '../params'
import { speciesOfId } from '../world/fish/fish'
import type { Catch } from './catch'
import { catchIn, fishOf, placeFields } from './catchAnswers'
import { removeCatch } from './changeCatch'

export function catchRoutes(parts: ServerParts) {
  const { api, catches, comments, users, anglers, pictures, tickets, messages, catchWeather } = parts

  pictures.draw('catch', name => {
    // The name 101x1 gives species 101 and number 1. The species must have exactly three digits,
    // the number one to five.
    const [, id = '', number] = /^(\d{3})x(\d{1,5})$/.exec(name) ?? []
    return speciesOfId(id) && ['catch', id, Number(number)]
  })

  api.get('/v1/catch/getCatchDetail', async ({ params, user }) => {
    const found = catchIn(parts, params, 'id', user)
    const author = users.find(found.userId)!
    // The stamped photos and the times of edits are checked against the viewer. The reason for
    // withholding needs no such check, because an unshared catch is found for its author alone.
    return {
      id: String(found.id),
      catchId: String(found.id),
      usersId: String(author.id),
      nickName: author.nickName,
      avatarUrl: author.avatarUrl,
      usersAdmin: tickets.isStaff(author.id) ? 1 : 0,
      isAttention: anglers.isFollowed(author.id, user) ? 1 : 0,
      picList: found.photos,
      stampedList: found.userId === user?.id ? found.photos.filter(pictures.isStamped) : [],
      createTime: seconds(found.createdAt),
      praiseNum: found.praiseCount,
      isPraise: comments.hasPraised(found.id, user),
      commentNum: found.commentCount,
      // Whoever edits it dates his changes later, whatever the clocks say.
      edits: found.userId === user?.id ? catches.editsOf(found.id) : undefined,
      isPrivate: !found.isPublic,
      withheldFor: found.isPublic ? '' : (catches.whyWithheld(found.id) ?? ''),
      ...writeFields('getCatchDetail', found),
      ...fishOf(found),
      ...placeOf(found),
      awardContent: catches.awardOf(found.id) ?? '',
      baseAwardContent: found.isPublic ? '分享渔获 +10经验' : '',
      weather: await catchWeather.of(found),
    }
  })

  api.get('/v1/catch/delete', { signedIn: true, kind: 'withdrawal' }, ({ params, user }) => {
    const draftId = params.text('draftId')
    if (draftId) return withdraw(draftId, user)
    const found = catchIn(parts, params, 'catchId', user)
    // Comes before the question for admin rights, so an admin's own catch is really deleted and
    // needs no reason.
    if (found.userId === user.id) return removeCatch(parts, found)
    if (!user.isAdmin) refuse('只能删除自己的渔获')
    const { title } = optionOf(params, 1) ?? refuse('请选择删除原因')
    withhold(found, title, user)
  })

  /** Nobody loses a page of his diary by what others think of it. */
  function withhold({ id, userId, speciesId, createdAt }: Catch, reason: string, admin: User) {
    // The row and its photos stay; it only stops being shared and keeps the reason and the admin's
    // id.
    catches.withhold(id, reason, admin.id)
    // A day like 2026-07-18 gives 7 and 18: `Number` drops the leading zero for the message.
    const [, month, day] = dayOf(createdAt).split('-').map(Number)
    const fish = speciesOfId(speciesId)?.name ?? ''
    messages.add({
      userId,
      title: '渔获已改为仅自己可见',
      content: `您${month}月${day}日发布的${fish}渔获，管理员因“${reason}”不再公开。记录和照片仍为您保留。`,
    })
  }

  /** The phone doesn't know whether the draft has arrived, and it may still do so. */
  function withdraw(draftId: string, user: User) {
    // A draft that hasn't arrived has no id, and `find` then looks for 0, which no catch has.
    const published = catches.find(catches.idOfDraft(user, draftId), user)
    if (published) removeCatch(parts, published)
    // Needed most when nothing was published, as no deletion has noted the draft then. After a
    // deletion the note exists already and is left as it is.
    catches.forgetDraft(user, draftId)
  }

  api.get('/v1/catch/award', { signedIn: true, admin: true }, ({ params, user }) => {
    // Looked up before the award is written, so that no award is stored for a catch that this
    // admin can't see.
    const { id } = catchIn(parts, params, 'id', user)
    const { title } = optionOf(params, 2) ?? refuse('请选择奖励')
    catches.award(id, title)
    return withMessage('奖励成功')
  })
}

/**
 * Undefined when the chosen id isn't in the list of that type; both callers refuse then.
 */
const optionOf = (params: Params, type: number) =>
  optionLists[type]!.find(({ id }) => id === params.whole('optionId'))

/**
 * Where the author hides the place, other viewers' catches come without one, and only the city is
 * told.
 */
const placeOf = ({ city, place }: Catch) => ({
  city,
  cityName: city,
  ...(place && placeFields(place)),
})

/*
 * Serves what the app asks about comments on a catch: reading them page by page, writing them, and
 * praising a comment or the catch. Each handler first resolves the catch for the asking user with
 * catchIn, and comment numbers sent along are then checked against that catch. Storage and
 * counting lie in the Comments class, while answerOf turns its records into the fields and texts
 * that the app receives.
 */
import { longestComment } from '../../src/shared/formLimits'
import { pageAnswer, refuse, seconds } from '../answers'
import type { ServerParts } from '../api'
import { catchIn } from './catchAnswers'
import type { Comment } from './comments'

const pageSize = 10

export function commentRoutes(parts: ServerParts) {
  const { api, comments, anglers, users, tickets } = parts

  api.get('/v1/catch/commentPage', ({ params, user }) => {
    const { id, commentCount } = catchIn(parts, params, 'id', user)
    const current = params.page()
    // Any order but 0, a missing one included, gives the newest first.
    const oldestFirst = params.whole('orderBy') === 0
    const records = comments.page(id, user, { page: current, size: pageSize, oldestFirst }).map(comment => ({
      ...answerOf(comment),
      subList: comments.answersTo(comment.id, user).map(answerOf),
    }))
    const page = { current, size: pageSize, total: comments.countTopmost(id) }
    // Pages are counted by topmost comments, as answers travel inside subList; the total is then
    // overwritten with the catch's own commentCount, so this order of the fields matters.
    return { ...pageAnswer(records, page), total: commentCount }
  })

  api.post('/v1/catch/saveComment', { signedIn: true, kind: 'words' }, ({ params, user }) => {
    const { id: catchId } = catchIn(parts, params, 'catchId', user)
    const content = params.text('content') ?? refuse('请填写内容')
    if (content.length > longestComment) refuse(`评论最多${longestComment}个字`)
    if (anglers.silenceOf(user.id)) refuse('您已被禁言，暂时不能评论')
    // Threads are one level deep: if comment 7 answers comment 5, a pid of 7 is stored as parent
    // 5.
    const parentId =
      params.text('pid') && (comments.topmost(catchId, params.whole('pid')) ?? refuse('评论已删除'))
    const remindUserId = users.find(params.whole('remindUserId') ?? 0)?.id
    const draftId = params.text('draftId')
    comments.add({
      catchId,
      parentId: parentId || undefined,
      userId: user.id,
      remindUserId,
      content,
      draftId,
    })
  })

  api.get('/v1/catch/praise', { signedIn: true }, ({ params, user }) =>
    comments.praiseCatch(catchIn(parts, params, 'catchId', user).id, user.id),
  )

  api.get('/v1/catch/praiseComment', { signedIn: true }, ({ params, user }) => {
    const { id } = catchIn(parts, params, 'catchId', user)
    const commentId = params.whole('commentId')
    // A missing number is looked up as 0, which no comment has, so the praise below always gets a
    // real one.
    if (!comments.topmost(id, commentId)) refuse('评论已删除')
    comments.praiseComment(commentId!, user.id)
  })

  const answerOf = ({ id, parentId, userId, remindUserId, content, ...comment }: Comment) => {
    const author = users.find(userId)
    return {
      id: String(id),
      pid: parentId ? String(parentId) : '',
      content: content || '评论已删除',
      inCity: author?.city ?? '',
      usersId: author ? String(userId) : '',
      usersNickname: author?.nickName ?? '',
      usersAvatar: author?.avatarUrl ?? '',
      usersAdmin: tickets.isStaff(userId) ? 1 : 0,
      remindUserNickname: (remindUserId && users.find(remindUserId)?.nickName) || '',
      createTime: seconds(comment.createdAt),
      praise: comment.praiseCount,
      isPraise: comment.isPraised,
    }
  }
}

/*
 * Lets the app read, write and mark reviews over four routes, with `Reviews` as the store behind
 * them. The three routes that name a place first pass `placeIn`, which refuses an id that doesn't
 * fit its type; the one for marks goes by the id of a review. Checks come before any write, and
 * `refuse` ends the request where it is called.
 */
import { yesNo } from '../../src/base/readers'
import { reviewLimits } from '../../src/shared/formLimits'
import { placeKind } from '../../src/shared/placeKind'
import { pageAnswer, refuse, seconds, withMessage } from '../answers'
import type { ServerParts } from '../api'
import { anglerLevel } from '../catches/catchAnswers'
import type { Params } from '../params'
import { ownPictures } from '../pictures/ownPictures'
import { findWater, reviewTypeOfWater } from '../waters/waterBody'

const pageSize = 10
const { shortest, longest, photos: mostPictures } = reviewLimits

/** What users say about a place. The app goes by its type and id: under another type there is no such place. */
export function reviewRoutes(parts: ServerParts) {
  const { api, reviews, places, users, anglers, tickets } = parts
  function placeIn(params: Params): number {
    const [id = 0, type = 0] = [params.whole('id'), params.whole('type')]
    return typesOf(id).includes(type) ? id : refuse('地点不存在')
  }
  // Gives the types under which a place may be asked for: one for a water, two for a fishing
  // ground, none for an unknown id, so that `placeIn` refuses it.
  function typesOf(id: number): number[] {
    const water = findWater(id)
    if (water) return [reviewTypeOfWater(water)]
    const kind = places.find(id)?.kind
    // Grounds are asked about under another number than they are reviewed.
    return kind === placeKind.fishingGround ? [kind, 3] : kind ? [kind] : []
  }

  api.get('/v1/water/commentData', ({ params }) => {
    const id = placeIn(params)
    const { average = null, total, stars } = reviews.ratingOf(id)
    return {
      rating: average,
      commentTotal: total,
      // Fishing grounds ask for the same under these names.
      score: average,
      commentNum: total,
      ratingList: stars.map(({ rating, count }) => ({ ratingType: rating, ratingNum: count })),
      tagFrequency: Object.fromEntries(reviews.tagsOf(id).map(({ tag, count }) => [tag, count])),
    }
  })

  api.post('/v1/water/commentPage', ({ params, user }) => {
    const id = placeIn(params)
    const [tag, current] = [params.text('tag'), params.page()]
    // The total has to follow the same filter as the records, or the number of pages would be
    // wrong. A tag that nobody used gives 0.
    const total = tag
      ? (reviews.tagsOf(id).find(each => each.tag === tag)?.count ?? 0)
      : reviews.ratingOf(id).total
    const records = reviews.page(id, user, { tag, page: current, size: pageSize }).map(review => {
      const { nickName, avatarUrl } = users.find(review.userId)!
      return {
        id: String(review.id),
        usersLeve: anglerLevel(parts, review.userId),
        nickName,
        avatarUrl,
        usersAdmin: tickets.isStaff(review.userId) ? 1 : 0,
        rating: review.rating,
        content: review.content,
        tags: review.tags.join(','),
        picList: review.pictures,
        createTime: seconds(review.createdAt),
        praiseNum: review.usefulCount,
        praise: review.isUseful,
      }
    })
    return pageAnswer(records, { current, size: pageSize, total })
  })

  // Under "commentId" it switches, under "id" it only sets.
  api.get('/v1/water/setPraiseComment', { signedIn: true }, ({ params, user }) => {
    const [switched, set] = [params.whole('commentId'), params.whole('id')]
    // If both names are sent, "commentId" wins. With neither, 0 is looked up, which is no review's
    // id, and the request is refused.
    const id = switched ?? set ?? 0
    if (!reviews.has(id)) refuse('评价已删除')
    if (switched !== undefined) {
      // Without `wanted` each call turns the mark round. With it, a request that is sent twice
      // ends in the same state as one.
      const isUseful = reviews.toggleUseful(id, user.id, yesNo(params.all.wanted))
      return withMessage(isUseful ? '点赞成功' : '已取消')
    }
    reviews.findUseful(id, user.id)
    return withMessage('点赞成功')
  })

  api.post('/v1/water/saveComment', { signedIn: true, kind: 'words' }, ({ params, user }) => {
    const placeId = placeIn(params)
    const [rating = 0, content = ''] = [params.whole('rating'), params.text('content')]
    if (rating < 1 || rating > 5) refuse('请选择综合评分')
    // Both limits are themselves allowed. `length` counts UTF-16 units, so many emoji count as two
    // or more.
    if (content.length < shortest) refuse(`评价内容至少${shortest}个字`)
    if (content.length > longest) refuse(`评价内容最多${longest}个字`)
    if (anglers.silenceOf(user.id)) refuse('您已被禁言，暂时不能评价')
    // The cut comes after `ownPictures`, so addresses that it drops don't use up places among the
    // photos.
    const pictures = ownPictures(params, 'picList').slice(0, mostPictures)
    // The draft id lets a repeated request replace the first review instead of adding another.
    reviews.add({ placeId, userId: user.id, rating, content, pictures, draftId: params.text('draftId') })
  })
}

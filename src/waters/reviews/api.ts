import { orElse } from '../../common/values'
import { fetchData, fetchDone } from '../../net/answer'
import { apiGet, apiRequest } from '../../net/api'
import { readReviewPage, readReviewSummary } from './placeReview'

/** A place of any kind, as far as reviews care. */
export interface ReviewedPlace {
  id: string
  /** The server's number for its kind. */
  placeType: number
  name: string
}

export const fetchReviewSummary = ({ id, placeType: type }: ReviewedPlace, signal: AbortSignal) =>
  fetchData(apiGet('/v1/water/commentData', { type, id }, { signal }), readReviewSummary, '评价加载失败')

/** An empty tag stands for all. */
export const fetchReviews = (
  { id, placeType: type }: ReviewedPlace,
  tag: string,
  currentPage: number,
  signal: AbortSignal,
) =>
  fetchData(
    apiRequest('/v1/water/commentPage', { type, id, currentPage, ...(tag && { tag }) }, { signal }),
    orElse(readReviewPage, { items: [], pages: 1 }),
    '评价加载失败',
  )

/** Switches the mark; gives the server's words for what holds then. */
export const switchUseful = (commentId: string) =>
  fetchDone(apiGet('/v1/water/setPraiseComment', { commentId }), '操作失败')

/** The same, but a mark stays. */
export const setUseful = (id: string) => fetchDone(apiGet('/v1/water/setPraiseComment', { id }), '点赞失败')

interface ReviewForm {
  /** Whole stars, 1 to 5. */
  rating: number
  content: string
  photos: string[]
}

export const saveReview = (
  { id, placeType: type }: ReviewedPlace,
  { rating, content, photos }: ReviewForm,
) => {
  const form = { id, type, rating, content, picList: photos.join(',') }
  return fetchDone(apiRequest('/v1/water/saveComment', form), '提交失败')
}

import { orElse, text } from '../../base/values'
import { KeptQuestion } from '../../common/loading/KeptQuestion'
import { fetchDone } from '../../net/answer'
import { apiGet, apiRequest } from '../../net/api'
import { readReviewPage, readReviewSummary } from './placeReview'

/** A place of any kind, as far as reviews care. */
export interface ReviewedPlace {
  id: string
  /** The server's number for its kind. */
  placeType: number
  name: string
}

/** So many places' reviews are there without a network. */
const most = 20
const summaries = new KeptQuestion('reviewSummary', text, readReviewSummary, most)
const pages = new KeptQuestion('reviews', text, orElse(readReviewPage, { items: [], pages: 1 }), most)

const summaryOf = ({ id, placeType: type }: ReviewedPlace) => ({ type, id })

export const fetchReviewSummary = (place: ReviewedPlace, signal: AbortSignal) => {
  const subject = summaryOf(place)
  const call = apiGet('/v1/water/commentData', subject, { signal })
  return summaries.ask(JSON.stringify(subject), call, '评价加载失败')
}

export const findLastReviewSummary = (place: ReviewedPlace) =>
  summaries.known(JSON.stringify(summaryOf(place)))

/** An empty tag stands for all. */
const pageOf = (place: ReviewedPlace, tag: string, currentPage: number) => ({
  ...summaryOf(place),
  currentPage,
  ...(tag && { tag }),
})

export const fetchReviews = (place: ReviewedPlace, tag: string, page: number, signal: AbortSignal) => {
  const subject = pageOf(place, tag, page)
  const call = apiRequest('/v1/water/commentPage', subject, { signal })
  return pages.ask(JSON.stringify(subject), call, '评价加载失败')
}

export const findLastReviews = (place: ReviewedPlace, tag: string, page: number) =>
  pages.known(JSON.stringify(pageOf(place, tag, page)))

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

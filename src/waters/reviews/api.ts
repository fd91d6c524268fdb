import { orElse, text } from '../../base/readers'
import { KeptQuestion } from '../../common/loading/KeptQuestion'
import { fetchDone } from '../../net/answer'
import { apiGet, apiRequest } from '../../net/api'
import { forOwnServer } from '../../platform/deployment'
import { readReviewPage, readReviewSummary } from './placeReview'

/** For how many places the phone keeps the reviews, for when there is no network. */
const most = 20
const summaries = new KeptQuestion('reviewSummary', text, readReviewSummary, most)
const pages = new KeptQuestion('reviews', text, orElse(readReviewPage, { items: [], pages: 1 }), most)

/** The place whose reviews are meant; the server finds them by type and id. */
export interface ReviewSubject {
  type: number
  id: string
}

export const fetchReviewSummary = (subject: ReviewSubject, signal: AbortSignal) => {
  const call = apiGet('/v1/water/commentData', { ...subject }, { signal })
  return summaries.ask(JSON.stringify(subject), call, '评价加载失败')
}

export const findLastReviewSummary = (subject: ReviewSubject) => summaries.known(JSON.stringify(subject))

/** An empty tag stands for all. */
const pageOf = (subject: ReviewSubject, tag: string, currentPage: number) => ({
  ...subject,
  currentPage,
  ...(tag && { tag }),
})

export const fetchReviews = (subject: ReviewSubject, tag: string, page: number, signal: AbortSignal) => {
  const question = pageOf(subject, tag, page)
  const call = apiRequest('/v1/water/commentPage', question, { signal })
  return pages.ask(JSON.stringify(question), call, '评价加载失败')
}

export const findLastReviews = (subject: ReviewSubject, tag: string, page: number) =>
  pages.known(JSON.stringify(pageOf(subject, tag, page)))

/** Marks a review as useful, or takes the mark back. */
export const switchUseful = (commentId: string, wanted: boolean) => {
  const asked = { commentId, ...forOwnServer({ wanted: Number(wanted) }) }
  return fetchDone(apiGet('/v1/water/setPraiseComment', asked), '操作失败')
}

/** Marks a review as useful; the mark cannot be taken back. */
export const setUseful = (id: string) => fetchDone(apiGet('/v1/water/setPraiseComment', { id }), '点赞失败')

interface ReviewForm extends ReviewSubject {
  /** Whole stars, 1 to 5. */
  rating: number
  content: string
  pictures: string[]
  draftId: string
}

export const saveReview = ({ pictures, draftId, ...words }: ReviewForm) => {
  const form = { ...words, picList: pictures.join(','), ...forOwnServer({ draftId }) }
  return fetchDone(apiRequest('/v1/water/saveComment', form), '提交失败')
}

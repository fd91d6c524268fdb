import { showToast } from '../../common/popups/toast'
import { Toggle } from '../../community/Toggle'
import { setUseful, switchUseful } from './api'
import type { PlaceReview } from './placeReview'

type Markable = Pick<PlaceReview, 'id' | 'praised' | 'praiseNum'>

/** The reviews that the user has marked as useful. */
export const usefulReviews = new Toggle<Markable>(({ praised, praiseNum }) => ({
  marked: praised,
  count: praiseNum,
}))

/** @param stays true where the server does not let a mark be taken back */
export async function markUseful(review: Markable, { stays = false } = {}) {
  if (usefulReviews.isJustMarked(review)) return
  if (stays && usefulReviews.has(review)) return showToast('您已点赞')
  await usefulReviews.turn(review, async wanted => {
    await (stays ? setUseful(review.id) : switchUseful(review.id, wanted))
    return wanted ? '点赞成功' : '已取消'
  })
}

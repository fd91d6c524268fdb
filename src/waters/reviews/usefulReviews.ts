import { errorText } from '../../common/loading/LoadState'
import { Marks } from '../../common/loading/Marks'
import { switchTo } from '../../common/loading/switchTo'
import { showToast } from '../../common/popups/toast'
import { requireSignIn } from '../../navigation/requireSignIn'
import { setUseful, switchUseful } from './api'
import type { PlaceReview } from './placeReview'

type Markable = Pick<PlaceReview, 'id' | 'praised' | 'praiseNum'>

const marks = new Marks()

/** Call it before a question for reviews, and what it gives with the answer. */
export function askingForReviews() {
  const asked = marks.asking()
  return (reviews: readonly Markable[]) => {
    for (const { id, praised } of reviews) marks.learn(asked, id, praised)
  }
}

/** Whether the user has marked it as useful, the same on all pages. It turns with the tap. */
export function isUseful({ id, praised }: Markable): boolean {
  const known = marks.has(id) ?? praised
  return marks.isChanging(id) ? !known : known
}

/** With the user's own mark, also when the answer is older than that. */
export const usefulCount = (review: Markable) =>
  Math.max(0, review.praiseNum + Number(isUseful(review)) - Number(review.praised))

/** With `stays` nobody takes the mark back. */
export async function markUseful(review: Markable, { stays = false } = {}) {
  const { id } = review
  const wanted = !isUseful(review)
  if (stays && !wanted) return showToast('您已点赞')
  if (marks.isChanging(id) || !(await requireSignIn())) return
  try {
    await marks.change(id, async () => {
      await (stays ? setUseful(id) : switchTo(wanted, () => switchUseful(id)))
      return wanted
    })
    showToast(wanted ? '点赞成功' : '已取消')
  } catch (error) {
    showToast(errorText(error, '操作失败'))
  }
}

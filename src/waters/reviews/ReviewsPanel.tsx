/*
 * Shows the head of a place's reviews: the rating summary, up to five tags to filter by, and the
 * first few reviews. Both come from the place's `reviews` model, and without one the section does
 * not appear. Tapping a tag goes to `chooseTag` on the model, which loads the list again, so the
 * observers here draw the outcome without state of their own. The inner `Reviews` decides between
 * failure, waiting, emptiness and the list.
 */
import { Star } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { useEffect, useRef } from 'react'
import { HeadingLink, SoftCard } from '../../common/controls/cards'
import { dash } from '../../common/format'
import { FailedView, LoadingView } from '../../common/loading/waitingViews'
import { push } from '../../navigation/stack'
import type { PlaceModel } from '../PlaceModel'
import { userReviewsPage } from '../pages'
import { RatingSummary, ReviewTags } from './RatingSummary'
import { ReviewCard } from './ReviewCard'
import type { ReviewsModel } from './ReviewsModel'
import styles from './ReviewsPanel.module.css'

interface Props {
  place: PlaceModel
  /** How many reviews show here; a tap opens the page with all of them. */
  most?: number
}

/** What users say, as a section of a place's page. */
export const ReviewsPanel = observer(({ place, most = 10 }: Props) => {
  const { reviews: model, hasNewReview } = place
  const panel = useRef<HTMLDivElement>(null)
  // Brings the section into view once `hasNewReview` is set, then tells the place that none is
  // expected any more. The early return ends the run that follows when the flag goes down.
  useEffect(() => {
    if (!hasNewReview) return
    panel.current?.scrollIntoView({ behavior: 'smooth' })
    place.expectReview(false)
  }, [place, hasNewReview])
  if (!model) return null
  const { value: summary, status } = model.summary
  // The smaller of the room here and the number the place's detail gives. With `most` at 10, a
  // place with 3 reviews expects 3 and one with 40 expects 10; an unknown number counts as 10. At
  // 0 no room is held for tags.
  const expected = Math.min(most, place.detail.value?.reviews ?? most)
  return (
    <SoftCard
      icon={Star}
      title="用户评价"
      trailing={
        <HeadingLink onClick={() => push(userReviewsPage, { place: place.reviewed })}>
          全部{summary?.total ?? dash}条
        </HeadingLink>
      }
    >
      <div ref={panel} className={styles.body}>
        <RatingSummary summary={summary} />
        {summary && summary.tags.length > 0 && (
          <ReviewTags tags={summary.tags.slice(0, 5)} chosen={model.tag} onChoose={model.chooseTag} />
        )}
        {status === 'loading' && expected > 0 && <div className={styles.tagsComing} />}
        <Reviews model={model} most={most} expected={expected} onReview={place.review} />
      </div>
    </SoftCard>
  )
})

interface ReviewsProps {
  model: ReviewsModel
  most: number
  /** How many reviews will probably be shown. */
  expected: number
  onReview: () => void
}

const Reviews = observer(({ model, most, expected, onReview }: ReviewsProps) => {
  const { list, tag, summary } = model
  // Failure is checked first, so a failed list shows its message even while the summary is still
  // loading. The retry goes through `loads`, which covers the summary and the list together.
  if (list.status === 'failed') return <FailedView message={list.message} retry={model.loads.refresh} />
  // The summary stands above the reviews, and would push them down.
  if (list.status === 'loading' || summary.status === 'loading')
    return (
      <div className={styles.coming} style={{ '--expected': expected } as object}>
        <LoadingView />
      </div>
    )
  // This has to come before the next check: an empty list under a tag only means that nothing
  // matches, and inviting the first review would then be wrong.
  if (list.empty && tag) return <p className={styles.none}>没有符合条件的评价</p>
  if (list.empty) {
    return (
      <button type="button" className={styles.none} onClick={onReview}>
        暂无评价，欢迎发布第一条评价
      </button>
    )
  }
  // After a change of tag the old reviews stay on show while the new first page loads; `aria-busy`
  // marks that time.
  return (
    <div className={styles.reviews} aria-busy={list.loading === 'first'}>
      {list.items.slice(0, most).map(review => (
        <ReviewCard key={review.id} review={review} onUseful={model.markUseful} />
      ))}
    </div>
  )
})

import { Star } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { HeadingLink, SoftCard } from '../../common/controls/cards'
import { dash } from '../../common/format'
import { FailedView, LoadingView } from '../../common/loading/loadStateViews'
import { push } from '../../navigation/stack'
import { userReviewsPage } from '../pages'
import { RatingSummary, ReviewTags } from './RatingSummary'
import { ReviewCard } from './ReviewCard'
import type { ReviewsModel } from './ReviewsModel'
import styles from './ReviewsPanel.module.css'
import { writeReview } from './writeReview'

interface Props {
  model: ReviewsModel
  /** How many reviews stand here; the others are a tap away. */
  most?: number
}

/** What users say, as a section of a place's page. */
export const ReviewsPanel = observer(({ model, most = 10 }: Props) => {
  const { value: summary } = model.summary
  return (
    <SoftCard
      icon={Star}
      title="用户评价"
      trailing={
        <HeadingLink onClick={() => push(userReviewsPage, { place: model.place })}>
          全部{summary?.total ?? dash}条
        </HeadingLink>
      }
    >
      <div className={styles.body}>
        {summary && <RatingSummary summary={summary} />}
        {summary && summary.tags.length > 0 && (
          <ReviewTags tags={summary.tags.slice(0, 5)} chosen={model.tag} onChoose={model.chooseTag} />
        )}
        <Reviews model={model} most={most} />
      </div>
    </SoftCard>
  )
})

const Reviews = observer(({ model, most = 10 }: Props) => {
  const { list, tag, place, summary } = model
  if (list.status === 'failed') return <FailedView message={list.message} retry={model.refresh} />
  // The summary stands above the reviews, and would push them down.
  if (list.status === 'loading' || summary.status === 'loading')
    return (
      <div className={styles.coming}>
        <LoadingView />
      </div>
    )
  if (list.empty && tag) return <p className={styles.none}>没有这样的评价</p>
  if (list.empty) {
    return (
      <button type="button" className={styles.none} onClick={() => writeReview(place)}>
        暂无评价，欢迎发布第一条评价
      </button>
    )
  }
  return (
    <div className={styles.reviews} aria-busy={list.loading === 'first'}>
      {list.items.slice(0, most).map(review => (
        <ReviewCard key={review.id} review={review} onUseful={model.markUseful} />
      ))}
    </div>
  )
})

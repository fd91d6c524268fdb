/*
 * Shows the average score and number of a spot's reviews, or an invitation to write one when there
 * are none. Missing feedback and a count of 0 are treated alike. With reviews, a tap opens the
 * page that lists them, for which `place.reviewed` says whose they are; without, it calls
 * `place.review`.
 */
import { ChevronRight } from 'lucide-react'
import { SoftCard } from '../../common/controls/cards'
import { formatNumberOrDash } from '../../common/format'
import { push } from '../../navigation/stack'
import { NothingYet } from '../area/NothingYet'
import type { PlaceModel } from '../PlaceModel'
import { userReviewsPage } from '../pages'
import styles from './FeedbackCard.module.css'
import type { SpotDetail } from './spotDetail'

interface Props {
  feedback: SpotDetail['feedback']
  place: PlaceModel
}

/** What all reviews come to; a tap leads to them, or to writing the first. */
export const FeedbackCard = ({ feedback, place }: Props) =>
  feedback && feedback.count > 0 ? (
    <SoftCard
      title="钓友反馈"
      className={styles.card}
      trailing={<ChevronRight />}
      onClick={() => push(userReviewsPage, { place: place.reviewed })}
    >
      综合评分: {formatNumberOrDash(feedback.score, 1)} ({feedback.count}条评价)
    </SoftCard>
  ) : (
    <SoftCard title="钓友反馈" className={styles.card} onClick={place.review}>
      <NothingYet title="暂无评价" hint="来过这里？点此写下第一条评价" />
    </SoftCard>
  )

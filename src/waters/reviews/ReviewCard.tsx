/*
 * Draws one review from its record, apart from the thumb: whether it is pressed and its count come
 * from usefulReviews, which is shared beyond this card. A tap only reports the review to the
 * parent, which has to bring about the change.
 */
import { observer } from 'mobx-react-lite'
import { timeAgo } from '../../caught/catchTime'
import { Avatar } from '../../common/controls/Avatar'
import { ThumbButton } from '../../common/controls/ThumbButton'
import { levelText } from '../../common/format'
import { thumbnailUrl200 } from '../../common/imageUrl'
import { PersonName } from '../../community/PersonName'
import { Thumbnails } from '../../media/Thumbnails'
import { StarRating } from '../StarRating'
import type { PlaceReview } from './placeReview'
import styles from './ReviewCard.module.css'
import { usefulReviews } from './usefulReviews'

interface Props {
  review: PlaceReview
  /**
   * Receives the whole review, the same object by which usefulReviews is asked for the state and
   * the count.
   */
  onUseful: (review: PlaceReview) => void
}

/** Who wrote it, what it says and shows, and how many found that useful. */
export const ReviewCard = observer(({ review, onUseful }: Props) => {
  // Most of these may be missing. A missing name gives the word for an anonymous user, and missing
  // stars, words or tags leave out their element. The rating is compared with undefined, so a
  // rating of 0 still draws its stars. The small pictures are mapped from the photos one by one,
  // which keeps both lists in the same order.
  const { nickName, avatarUrl, isStaff, level, rating, content, tags, photos, createTime } = review
  return (
    <article className={styles.review}>
      <header>
        <Avatar className={styles.avatar} url={avatarUrl} fallback={nickName?.slice(0, 1)} />
        <div className={styles.author}>
          <span className={styles.name}>
            <PersonName name={nickName ?? '匿名用户'} sign={isStaff && '客服'} />
            <small>{levelText(level)}</small>
          </span>
          {rating !== undefined && <StarRating rating={rating} size={10} />}
        </div>
      </header>
      {content && <p className={styles.content}>{content}</p>}
      {tags.length > 0 && (
        <div className={styles.tags}>
          {tags.map(tag => (
            <span key={tag}>{tag}</span>
          ))}
        </div>
      )}
      <Thumbnails photos={photos} shown={photos.map(thumbnailUrl200)} />
      <footer>
        <time>{createTime && timeAgo(createTime)}</time>
        <ThumbButton pressed={usefulReviews.has(review)} onClick={() => onUseful(review)}>
          有用({usefulReviews.count(review)})
        </ThumbButton>
      </footer>
    </article>
  )
})

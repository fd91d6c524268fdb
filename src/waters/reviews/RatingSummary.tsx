import { observer } from 'mobx-react-lite'
import { dash } from '../../common/format'
import { StarRating } from '../StarRating'
import type { ReviewSummary } from './placeReview'
import styles from './RatingSummary.module.css'

/** The average, and how many gave each number of stars. */
export const RatingSummary = ({ summary: { average, total, counts } }: { summary: ReviewSummary }) => (
  <div className={styles.summary}>
    <div className={styles.average}>
      <strong>{average?.toFixed(1) ?? dash}</strong>
      {average === undefined ? <span>暂无评价</span> : <StarRating rating={Math.floor(average)} size={12} />}
    </div>
    <ol className={styles.counts}>
      {counts.map(({ stars, count }) => (
        <li key={stars} aria-label={`${stars}星${count}条`}>
          <span>{stars}</span>
          <span className={styles.track}>
            <span style={{ width: `${total > 0 ? Math.min(100, (count / total) * 100) : 0}%` }} />
          </span>
          <span className={styles.count}>{count}</span>
        </li>
      ))}
    </ol>
  </div>
)

interface TagsProps {
  tags: ReviewSummary['tags']
  chosen: string
  onChoose: (tag: string) => void
}

/** Each shows only the reviews that say so; another tap shows all again. */
export const ReviewTags = observer(({ tags, chosen, onChoose }: TagsProps) => (
  <div className={styles.tags}>
    {tags.map(({ tag, count }) => (
      <button
        key={tag}
        type="button"
        className={styles.tag}
        aria-pressed={tag === chosen}
        onClick={() => onChoose(tag)}
      >
        {tag} ({count})
      </button>
    ))}
  </div>
))

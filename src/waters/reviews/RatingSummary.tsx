import { observer } from 'mobx-react-lite'
import { dash } from '../../common/format'
import { StarRating } from '../StarRating'
import { fiveCounts, type ReviewSummary } from './placeReview'
import styles from './RatingSummary.module.css'

/** The average, and how many gave each number of stars. Without a summary it has the same height. */
export const RatingSummary = ({ summary }: { summary?: ReviewSummary }) => {
  const { average, counts = fiveCounts() } = summary ?? {}
  // Whoever has written several reviews counts once here.
  const people = counts.reduce((sum, { count = 0 }) => sum + count, 0)
  return (
    <div className={styles.summary}>
      <div className={styles.average}>
        <strong>{average?.toFixed(1) ?? dash}</strong>
        {summary && average === undefined ? (
          <span>暂无评价</span>
        ) : (
          <StarRating rating={Math.floor(average ?? 0)} size={12} />
        )}
      </div>
      <ol className={styles.counts}>
        {counts.map(({ stars, count }) => (
          <li key={stars} aria-label={`${stars}星${count ?? dash}条`}>
            <span>{stars}</span>
            <span className={styles.track}>
              <span style={{ width: `${people > 0 ? ((count ?? 0) / people) * 100 : 0}%` }} />
            </span>
            <span className={styles.count}>{count ?? dash}</span>
          </li>
        ))}
      </ol>
    </div>
  )
}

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

import { Star } from 'lucide-react'
import styles from './StarRating.module.css'

interface StarRatingProps {
  /** 0 to 5. */
  rating: number
  /** Design units. */
  size?: number
}

/** Five stars; one is lit only when the rating reaches it. */
export const StarRating = ({ rating, size = 16 }: StarRatingProps) => (
  <span
    className={styles.stars}
    style={{ fontSize: `${size / 100}rem` }}
    role="img"
    aria-label={`${rating}星`}
  >
    {[1, 2, 3, 4, 5].map(star => (
      <Star key={star} className={star <= rating ? styles.lit : undefined} />
    ))}
  </span>
)

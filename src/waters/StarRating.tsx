import { Star } from 'lucide-react'
import { clamp } from '../base/numbers'
import styles from './StarRating.module.css'

interface StarRatingProps {
  /** 0 to 5. */
  rating: number
  /** Design units. */
  size?: number
}

/** Five stars, of which as much is lit as the rating says. */
export const StarRating = ({ rating, size = 16 }: StarRatingProps) => (
  <span
    className={styles.stars}
    style={{ fontSize: `${size / 100}rem` }}
    role="img"
    aria-label={`${rating}星`}
  >
    {fiveStars}
    <span className={styles.lit} style={{ width: `${clamp(rating / 5, 0, 1) * 100}%` }}>
      {fiveStars}
    </span>
  </span>
)

const fiveStars = [1, 2, 3, 4, 5].map(star => <Star key={star} />)

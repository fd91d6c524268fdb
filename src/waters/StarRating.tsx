import { Star } from 'lucide-react'
import styles from './StarRating.module.css'

interface StarRatingProps {
  /** 0 to 5. */
  rating: number
  /** Design units. */
  size?: number
}

/** Five stars, the last of them filled as far as the rating reaches. */
export function StarRating({ rating, size = 16 }: StarRatingProps) {
  const stars = [0, 1, 2, 3, 4]
  return (
    <span
      className={styles.stars}
      style={{ fontSize: `${size / 100}rem` }}
      role="img"
      aria-label={`${rating}星`}
    >
      {stars.map(index => (
        <span key={index} className={styles.star}>
          <Star />
          <span
            className={styles.filled}
            style={{ width: `${Math.min(1, Math.max(0, rating - index)) * 100}%` }}
          >
            <Star />
          </span>
        </span>
      ))}
    </span>
  )
}

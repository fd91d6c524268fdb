/*
 * Draws the row of actions below a place: small buttons for following, reviewing, correcting and
 * calling, then the wide ones for navigation and claiming. State and most actions come from the
 * place's model, and being an observer the bar redraws when the follow state it reads changes.
 * `without` hides the first three buttons; the phone button depends on whether the place has a
 * number. With `onClaim` the navigation button gives up its icon and an outlined claim button
 * follows it.
 */
import { MessageSquareText, Navigation, Phone, SquarePen, Star } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { IconLabel } from '../common/controls/IconLabel'
import { WideButton } from '../common/controls/WideButton'
import styles from './PlaceActionBar.module.css'
import type { PlaceModel } from './PlaceModel'

export interface PlaceActionBarProps {
  place: PlaceModel
  /** Buttons that make no sense for this kind of place, or that its page has elsewhere. */
  without?: ('follow' | 'review' | 'correct')[]
  /** Nobody should set out for it now. */
  isDiscouraged?: boolean
  /**
   * Takes the place of the model's own `review`, which runs when this is left out.
   */
  onReview?: () => void
  /** Only for what its owner can still claim. */
  onClaim?: () => void
}

/** The bottom bar of a place's page. */
export const PlaceActionBar = observer(
  ({ place, without = [], isDiscouraged, onReview = place.review, onClaim }: PlaceActionBarProps) => {
    // Its methods, like those of `place`, are handed to `onClick` detached from their object, so
    // they must not depend on how they are called.
    const { follow } = place
    return (
      <div className={styles.bar}>
        {!without.includes('follow') && (
          <button
            type="button"
            className={styles.small}
            aria-pressed={follow.followed}
            disabled={follow.busy}
            onClick={follow.followPlace}
          >
            <Star />
            {follow.label}
          </button>
        )}
        {!without.includes('review') && (
          <button type="button" className={styles.small} onClick={onReview}>
            <MessageSquareText />
            评价
          </button>
        )}
        {!without.includes('correct') && (
          <button type="button" className={styles.small} onClick={place.correct}>
            <SquarePen />
            反馈
          </button>
        )}
        {place.phone && (
          <button type="button" className={styles.small} onClick={place.call}>
            <Phone />
            电话
          </button>
        )}
        <div className={styles.main}>
          <WideButton look={isDiscouraged ? 'outlined' : 'filled'} onClick={place.navigate}>
            {onClaim ? '导航前往' : <IconLabel icon={<Navigation />}>导航前往</IconLabel>}
          </WideButton>
          {onClaim && (
            <WideButton look="outlined" onClick={onClaim}>
              认领钓场
            </WideButton>
          )}
        </div>
      </div>
    )
  },
)

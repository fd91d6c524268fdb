import { MessageSquareText, Navigation, Phone, SquarePen, Star } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { IconLabel } from '../common/controls/IconLabel'
import { WideButton } from '../common/controls/WideButton'
import styles from './PlaceActionBar.module.css'
import type { PlaceFollow } from './PlaceFollow'

interface PlaceActionBarProps {
  onNavigate: () => void
  /** Missing for kinds that nobody follows. */
  follow?: PlaceFollow
  /** Missing for kinds that nobody reviews. */
  onReview?: () => void
  /** Takes what the user knows better. */
  onCorrect?: () => void
  /** Missing for a place without a number. */
  onCall?: () => void
  /** Only for what its owner can still claim. */
  onClaim?: () => void
}

/** The bottom bar of a place's page. */
export const PlaceActionBar = observer(
  ({ onNavigate, follow, onReview, onCorrect, onCall, onClaim }: PlaceActionBarProps) => (
    <div className={styles.bar}>
      {follow && (
        <button
          type="button"
          className={styles.small}
          aria-pressed={follow.followed}
          disabled={follow.busy}
          onClick={() => follow.followPlace()}
        >
          <Star />
          {follow.label}
        </button>
      )}
      {onReview && (
        <button type="button" className={styles.small} onClick={onReview}>
          <MessageSquareText />
          评价
        </button>
      )}
      {onCorrect && (
        <button type="button" className={styles.small} onClick={onCorrect}>
          <SquarePen />
          反馈
        </button>
      )}
      {onCall && (
        <button type="button" className={styles.small} onClick={onCall}>
          <Phone />
          电话
        </button>
      )}
      <div className={styles.main}>
        <WideButton onClick={onNavigate}>
          {onClaim ? '导航前往' : <IconLabel icon={<Navigation />}>导航前往</IconLabel>}
        </WideButton>
        {onClaim && (
          <WideButton look="outlined" onClick={onClaim}>
            认领钓场
          </WideButton>
        )}
      </div>
    </div>
  ),
)

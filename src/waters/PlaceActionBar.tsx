import { Navigation, Phone } from 'lucide-react'
import { IconLabel } from '../common/controls/IconLabel'
import { WideButton } from '../common/controls/WideButton'
import styles from './PlaceActionBar.module.css'

interface PlaceActionBarProps {
  onNavigate: () => void
  /** Missing for a place without a number. */
  onCall?: () => void
}

/** The bottom bar of a place's page. */
export const PlaceActionBar = ({ onNavigate, onCall }: PlaceActionBarProps) => (
  <div className={styles.bar}>
    {onCall && (
      <button type="button" className={styles.small} onClick={onCall}>
        <Phone />
        电话
      </button>
    )}
    <div className={styles.main}>
      <WideButton onClick={onNavigate}>
        <IconLabel icon={<Navigation />}>导航前往</IconLabel>
      </WideButton>
    </div>
  </div>
)

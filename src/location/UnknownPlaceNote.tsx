import { MapPinOff } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { deployment } from '../platform/deployment'
import { currentLocation } from './currentLocation'
import { locateOnWish } from './startPosition'
import styles from './UnknownPlaceNote.module.css'

/** On pages about the user's own place. Our server puts whoever it doesn't know in one town, the maker's in the real one. */
export const UnknownPlaceNote = observer(() => {
  const { fix, isMeasured } = currentLocation
  if (isMeasured || !deployment.ownServer) return null
  return (
    <p className={styles.note} role="note">
      <MapPinOff />
      <span>不知道您在哪里，显示的是{fix?.city ?? '默认的地方'}</span>
      <button type="button" onClick={() => locateOnWish('按大致位置显示')}>
        定位
      </button>
    </p>
  )
})

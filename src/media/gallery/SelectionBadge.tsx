/*
 * Draws a button that toggles one photo in the given `PhotoSelection` and shows the photo's place
 * in the order of choice. Each badge derives its number from the shared list, so when the first of
 * two photos is given up, the other's badge changes from 2 to 1.
 */
import { observer } from 'mobx-react-lite'
import type { LibraryPhoto } from '../photos/PhotoLibrary'
import type { PhotoSelection } from './PhotoSelection'
import styles from './SelectionBadge.module.css'

interface Props {
  selection: PhotoSelection
  photo: LibraryPhoto
  className?: string
}

/** Chooses a photo or gives it up, and shows as which one it was chosen. */
export const SelectionBadge = observer(({ selection, photo, className = '' }: Props) => {
  const number = selection.numberOf(photo)
  // Numbers start at 1, so a chosen photo is always truthy here. The resting look is for a photo
  // that `canTake` refuses, but the button stays enabled: a tap then lets `toggle` show the
  // reason.
  const look = number ? styles.chosen : selection.canTake(photo) ? '' : styles.resting
  return (
    <button
      type="button"
      className={`${styles.badge} ${className}`}
      aria-label={`选择 ${photo.name}`}
      aria-pressed={number !== undefined}
      onClick={() => selection.toggle(photo)}
    >
      <span className={`${styles.circle} ${look}`}>{number}</span>
    </button>
  )
})

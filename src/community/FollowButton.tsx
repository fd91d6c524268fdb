/*
 * Draws the button from the shared follow state, so a tap here changes every button for the same
 * angler.
 */
import { observer } from 'mobx-react-lite'
import { session } from '../store/session'
import { followedAnglers, type OtherAngler, toggleFollow } from './anglers'
import styles from './FollowButton.module.css'

/** Follows another angler or stops that; nobody follows himself. */
export const FollowButton = observer(({ angler }: { angler: OtherAngler }) => {
  const followed = followedAnglers.has(angler)
  // Signed out, there is no id to match, so the button shows and the tap asks for sign-in.
  if (angler.id === session.user?.id) return null
  return (
    <button
      type="button"
      className={styles.follow}
      aria-pressed={followed}
      onClick={() => toggleFollow(angler)}
    >
      {followed ? '已关注' : '关注'}
    </button>
  )
})

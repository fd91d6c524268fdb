/*
 * Draws one followed place as a button with its picture, name, time of following, kind and
 * distance. It works out neither the distance nor what a tap leads to: the caller hands in both.
 */
import { Distance } from '../../common/controls/Distance'
import { formatDate } from '../../common/format'
import { tick } from '../../platform/haptics'
import { pointListIcon } from '../place'
import { placePicture } from '../placePictures'
import styles from './FavouriteRow.module.css'
import type { FollowedPlace } from './followedPlace'

interface FavouriteRowProps {
  place: FollowedPlace
  /** Metres; missing when nobody knows where the user is. */
  distance?: number
  onClick: () => void
}

export function FavouriteRow({ place, distance, onClick }: FavouriteRowProps) {
  const { placeType, icon, name, typeLabel, category, createTime } = place
  // Gives the haptic tick before handing on the tap.
  const choose = () => {
    tick()
    onClick()
  }
  // A category equal to the type label is shown once, not as '钓点 · 钓点'. A distance of 0 still
  // appears, since only undefined hides it.
  return (
    <button type="button" className={styles.row} onClick={choose}>
      <img src={placePicture(pointListIcon(placeType, icon))} alt="" />
      <span className={styles.lines}>
        <span>
          <strong>{name}</strong>
          {createTime && <time>{formatDate(createTime, 'yyyy-MM-dd HH:mm')}</time>}
        </span>
        <span>
          <span>{typeLabel === category ? typeLabel : `${typeLabel} · ${category}`}</span>
          {distance !== undefined && (
            <b>
              <Distance metres={distance} />
            </b>
          )}
        </span>
      </span>
    </button>
  )
}

import type { ReactNode } from 'react'
import { Photo } from '../../common/controls/PhotoTile'
import { openPlacePage } from '../openPlace'
import type { MapPlace } from '../place'
import styles from './NeighbourRow.module.css'

interface NeighbourRowProps {
  place: MapPlace
  /** Empty for a place without one. */
  picture: string
  children: ReactNode
}

/** A place of the same kind nearby; a tap opens its page. */
export const NeighbourRow = ({ place, picture, children }: NeighbourRowProps) => (
  <button type="button" className={styles.row} onClick={() => openPlacePage(place)}>
    <span className={styles.picture}>
      <Photo address={picture} />
    </span>
    <span className={styles.text}>
      <strong>{place.name}</strong>
      {children}
    </span>
  </button>
)

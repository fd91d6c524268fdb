import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import type { Position } from '../base/coordinates'
import type { MapRenderer } from './MapRenderer'
import styles from './PinDropMarker.module.css'

interface Props {
  map: MapRenderer
  position: Position
  /** The pin's picture, whose lower centre is its tip. */
  children: ReactNode
}

/** A pin that falls onto a place of the map and stays there while the map moves. */
export const PinDropMarker = observer(({ map, position, children }: Props) => {
  const point = map.pointOf(position)
  if (!point) return null
  return (
    // Another place drops the pin anew; a moved map only carries it along.
    <div
      key={`${position.lat},${position.lng}`}
      className={styles.marker}
      style={{ translate: `${point.x}px ${point.y}px` }}
    >
      <span className={styles.ripple} />
      <div className={styles.pin}>{children}</div>
    </div>
  )
})

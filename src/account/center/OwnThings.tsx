/*
 * Shows how many markers, measures and tracks the user keeps, one tile for each kind, and a tap on
 * a tile opens the folders of that kind. The numbers are taken afresh at each drawing and are held
 * back until the stores behind them have been read.
 */
import { MapPin, Route, Ruler } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { openFolders } from '../../objects/folders/openFolders'
import { mapObjects } from '../../objects/mapObjectStore'
import { countThings } from '../../objects/ownThings'
import { trackSessions } from '../../objects/tracks/trackStore'
import styles from './OwnThings.module.css'

/** How much the user keeps on the map; each count leads to the things themselves. */
export const OwnThings = observer(() => {
  const { markers, measures, tracks } = countThings()
  // One store alone is not enough: until both have loaded, all three tiles show "--", so that a 0
  // always means none rather than not read yet.
  const isKnown = mapObjects.loaded && trackSessions.loaded
  const tiles = [
    { kind: 'marker', label: '标记', icon: MapPin, colour: '#0ea5e9', count: markers },
    { kind: 'measure', label: '测量', icon: Ruler, colour: '#f59e0b', count: measures },
    { kind: 'track', label: '轨迹', icon: Route, colour: '#8b5cf6', count: tracks },
  ] as const
  return (
    <div className={styles.tiles}>
      {tiles.map(({ kind, label, icon: Icon, colour, count }) => (
        <button key={kind} type="button" className={styles.tile} onClick={() => openFolders(kind)}>
          <Icon style={{ color: colour }} />
          <strong>{isKnown ? count : '--'}</strong>
          {label}
        </button>
      ))}
    </div>
  )
})

import { LocateFixed } from 'lucide-react'
import { useState } from 'react'
import { type Gcj02, gcj02 } from '../../base/coordinates'
import { IconLabel } from '../../common/controls/IconLabel'
import { WideButton } from '../../common/controls/WideButton'
import { isRough } from '../../location/locationFix'
import { locateOnWish } from '../../location/startPosition'
import { EmbeddedMapView } from '../../map/EmbeddedMapView'
import { positionText } from '../../shared/positionText'
import styles from './PlaceField.module.css'

interface Props {
  /** Where the map opens while nothing is chosen. */
  from: Gcj02
  /** Latitude and longitude, or empty. */
  value: string
  onChanged: (value: string) => void
}

/** A place on the map: that of a tap, or where the user stands. */
export function PlaceField({ from, value, onChanged }: Props) {
  const chosen = positionText(gcj02)(value)
  const [center, setCenter] = useState(chosen ?? from)
  const choose = (position: Gcj02) => onChanged(`${position.lat.toFixed(6)},${position.lng.toFixed(6)}`)

  async function chooseHere() {
    const fix = await locateOnWish()
    if (!fix) return
    setCenter(fix.gcj02)
    if (!isRough(fix)) choose(fix.gcj02)
  }

  return (
    <div className={styles.field}>
      <div className={styles.map}>
        <EmbeddedMapView
          // Another middle is another map: this one stays where the finger has moved it.
          key={`${center.lat},${center.lng}`}
          kind="vector"
          center={center}
          zoom={16}
          markers={[
            chosen
              ? { id: 'chosen', position: chosen }
              : { id: 'now', position: from, title: '现在标在这里' },
          ]}
          onTap={choose}
        />
      </div>
      <p className={styles.hint}>{chosen ? '点地图可以重新选择' : '请在地图上点出正确的位置'}</p>
      <WideButton look="outlined" onClick={chooseHere}>
        <IconLabel icon={<LocateFixed />}>我就在那里</IconLabel>
      </WideButton>
    </div>
  )
}

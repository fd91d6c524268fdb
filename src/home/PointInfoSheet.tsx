import { LocateFixed, Route } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { Distance } from '../common/controls/Distance'
import { BottomSheet } from '../common/overlays/BottomSheet'
import { fishingIndex } from '../fish/commands'
import { navigate } from '../location/commands'
import marker from '../map/marker.svg'
import { offeredOf } from '../navigation/command'
import { usePageLife } from '../navigation/PageLife'
import { realtimeWeather } from '../weather/commands'
import type { LongPress, PressedPlace } from './longPress'
import styles from './PointInfoSheet.module.css'

const commands = [navigate, realtimeWeather, fishingIndex]

/** Where the pressed point is, and what to do there. */
export const PointInfoSheet = observer(({ press }: { press: LongPress }) => (
  <BottomSheet visible={press.place !== undefined} onClose={press.clear}>
    {press.place && <Content place={press.place} close={press.clear} />}
  </BottomSheet>
))

function Content({ place, close }: { place: PressedPlace; close: () => void }) {
  const life = usePageLife()
  const { address, position, mapPosition, distance } = place
  const start = { life, place: { position, name: address.city, address: address.fullAddress } }
  return (
    <div className={styles.sheet}>
      <header className={styles.head}>
        <span className={styles.picture}>
          <img src={marker} alt="" />
        </span>
        <div className={styles.names}>
          <h2>{address.shortAddress}</h2>
          {address.fullAddress !== address.shortAddress && <p>{address.fullAddress}</p>}
        </div>
      </header>
      <div className={styles.chips}>
        <span>
          <LocateFixed />
          {mapPosition.system.toUpperCase()}
        </span>
        <span>
          <Route />
          {distance === undefined ? '未知' : <Distance km={distance / 1000} />}
        </span>
      </div>
      <dl className={styles.values}>
        <Value label="纬度" value={mapPosition.lat} />
        <Value label="经度" value={mapPosition.lng} />
      </dl>
      <div className={styles.actions}>
        {offeredOf(commands).map(({ kind, title, titleAtPlace, icon: Icon, run }) => (
          <button
            key={kind}
            type="button"
            onClick={() => {
              close()
              void run(start)
            }}
          >
            <Icon />
            {titleAtPlace ?? title}
          </button>
        ))}
      </div>
    </div>
  )
}

const Value = ({ label, value }: { label: string; value: number }) => (
  <div>
    <dt>{label}</dt>
    <dd>{value.toFixed(6)}</dd>
  </div>
)

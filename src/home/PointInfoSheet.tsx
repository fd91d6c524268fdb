import { CloudSun, Fish, LocateFixed, Navigation, Route } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { requireSignIn } from '../account/requireSignIn'
import { BottomSheet } from '../common/overlays/BottomSheet'
import { fishingIndexPage } from '../fish/pages'
import { navigateWithMapApp } from '../location/navigateWithMapApp'
import marker from '../map/marker.svg'
import { push } from '../navigation/stack'
import { weatherPage } from '../weather/pages'
import { distanceText, type LongPress, type PressedPlace } from './longPress'
import styles from './PointInfoSheet.module.css'

interface PressAction {
  label: string
  icon: ReactNode
  run: (place: PressedPlace) => void
}

const namedPlace = ({ position, address }: PressedPlace) => ({ position, name: address.city })

const actions: PressAction[] = [
  {
    label: '导航',
    icon: <Navigation />,
    run: ({ address, position }) => void navigateWithMapApp(address.fullAddress || '目标位置', position),
  },
  { label: '看天气', icon: <CloudSun />, run: place => void push(weatherPage, { place: namedPlace(place) }) },
  { label: '看鱼情', icon: <Fish />, run: place => void openFishIndex(place) },
]

async function openFishIndex(place: PressedPlace) {
  if (await requireSignIn()) await push(fishingIndexPage, { place: namedPlace(place) })
}

/** Where the pressed point is, and what to do there. */
export const PointInfoSheet = observer(({ press }: { press: LongPress }) => (
  <BottomSheet visible={press.place !== undefined} onClose={press.clear}>
    {press.place && <Content place={press.place} close={press.clear} />}
  </BottomSheet>
))

function Content({ place, close }: { place: PressedPlace; close: () => void }) {
  const { address, mapPosition, distance } = place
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
          {distanceText(distance)}
        </span>
      </div>
      <dl className={styles.values}>
        <Value label="纬度" value={mapPosition.lat} />
        <Value label="经度" value={mapPosition.lng} />
      </dl>
      <div className={styles.actions}>
        {actions.map(({ label, icon, run }) => (
          <button
            key={label}
            type="button"
            onClick={() => {
              close()
              run(place)
            }}
          >
            {icon}
            {label}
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

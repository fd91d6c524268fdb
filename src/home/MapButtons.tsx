import { Layers, LocateFixed, Minus, Plus, Search } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { tick } from '../platform/haptics'
import type { HomeMapModel } from './HomeMapModel'
import styles from './MapButtons.module.css'

export const MapButtons = observer(({ model }: { model: HomeMapModel }) => (
  <>
    <div className={styles.upperRight}>
      <MapButton label="搜索" icon={<Search />} onClick={() => {}} />
      <MapButton label="图层" icon={<Layers />} onClick={() => {}} />
    </div>
    <div className={styles.lowerRight}>
      <div className={`${styles.card} ${styles.zoom}`}>
        <button type="button" aria-label="放大" onClick={() => model.map.zoomBy(1)}>
          <Plus />
        </button>
        <button type="button" aria-label="缩小" onClick={() => model.map.zoomBy(-1)}>
          <Minus />
        </button>
      </div>
      <LocateButton model={model} />
    </div>
  </>
))

const LocateButton = observer(({ model: { myLocation } }: { model: HomeMapModel }) => (
  <button
    type="button"
    aria-label="定位"
    aria-pressed={myLocation.centered}
    className={`${styles.card} ${styles.locate}`}
    onClick={() => {
      tick()
      void myLocation.locate()
    }}
  >
    <LocateFixed />
  </button>
))

function MapButton({ label, icon, onClick }: { label: string; icon: ReactNode; onClick: () => void }) {
  return (
    <button type="button" className={`${styles.card} ${styles.button}`} onClick={onClick}>
      {icon}
      {label}
    </button>
  )
}

import { observer } from 'mobx-react-lite'
import { LoadingView } from '../common/loading/loadStateViews'
import { baseMaps } from '../map/BaseMaps'
import type { MapRenderer } from '../map/MapRenderer'
import { MapView } from '../map/MapView'
import marker from '../map/marker.svg'
import { PinDropMarker } from '../map/PinDropMarker'
import { SourceNotice } from '../map/SourceNotice'
import { usePageModel } from '../navigation/PageLife'
import { HomeMapModel } from './HomeMapModel'
import styles from './HomeMapPage.module.css'
import type { LongPress } from './longPress'
import { MapButtons } from './MapButtons'
import { BanZoneSheet } from './overlays/BanZoneSheet'
import { PointInfoSheet } from './PointInfoSheet'

export const HomeMapPage = observer(() => {
  const model = usePageModel(life => new HomeMapModel(life))
  return (
    <div className={styles.page}>
      {model.placed && (
        <MapView
          map={model.map}
          onTap={model.tap}
          onLongPress={({ position }) => model.press.press(position)}
        >
          <PressedPin press={model.press} map={model.map} />
          {baseMaps.showCenterCross && <span className={styles.cross} />}
          <SourceNotice text={baseMaps.base?.sourcesNum} bottom="calc(var(--tab-bar, 0px) + 4px)" />
        </MapView>
      )}
      <MapButtons model={model} />
      <PointInfoSheet press={model.press} />
      <BanZoneSheet zones={model.banZones} />
      <Cover model={model} />
    </div>
  )
})

const PressedPin = observer(({ press, map }: { press: LongPress; map: MapRenderer }) =>
  press.pin ? (
    <PinDropMarker map={map} position={press.pin}>
      <img src={marker} alt="" className={styles.pin} />
    </PinDropMarker>
  ) : null,
)

const Cover = observer(({ model }: { model: HomeMapModel }) => (
  <div className={`${styles.cover} ${model.covered ? '' : styles.lifted}`}>
    <LoadingView text="正在加载地图..." />
  </div>
))

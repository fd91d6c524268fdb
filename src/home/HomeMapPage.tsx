/*
 * Draws the home screen from its model: the map, its buttons, the sheets of the features and the
 * cover shown while loading. The pin, the cross and the cover are observers of their own, so a
 * change in what they read redraws them without the whole page.
 */
import { observer } from 'mobx-react-lite'
import { LoadingView } from '../common/loading/waitingViews'
import { usePageModel } from '../common/PageLife'
import { baseMaps } from '../map/BaseMaps'
import type { MapRenderer } from '../map/MapRenderer'
import { MapView } from '../map/MapView'
import marker from '../map/marker.svg'
import { PinDropMarker } from '../map/PinDropMarker'
import { SourceNotice } from '../map/SourceNotice'
import { HomeMapModel } from './HomeMapModel'
import styles from './HomeMapPage.module.css'
import type { LongPress } from './LongPress'
import { MapButtons } from './MapButtons'

export const HomeMapPage = observer(() => {
  // Passed as a function, so that the model decides when the features load and can try again after
  // a failure.
  const model = usePageModel(life => new HomeMapModel(life, () => import('./features')))
  const measuring = model.mode === 'measuring'
  const Sheets = model.features?.FeatureSheets
  return (
    <div className={styles.page}>
      {model.placed && (
        <MapView map={model.map} onTap={model.tap} onLongPress={model.longPress} everyTapCounts={measuring}>
          <PressedPin press={model.press} map={model.map} />
          <CenterCross model={model} always={measuring} />
          <SourceNotice text={baseMaps.base?.sourcesNum} bottom="calc(var(--tab-bar, 0px) + 4px)" />
        </MapView>
      )}
      {!measuring && model.mode !== 'history' && <MapButtons model={model} />}
      {Sheets && <Sheets map={model.map} overlays={model.featureOverlays} press={model.press} />}
      <Cover model={model} />
    </div>
  )
})

/** Beside the pin of a chosen place, or the user's own, it would mark a second one. */
const CenterCross = observer(({ model, always }: { model: HomeMapModel; always: boolean }) => {
  const { press, myLocation } = model
  // Measuring shows the cross regardless of the setting, a pin or the user's position.
  const isShown = always || (baseMaps.showCenterCross && !press.pin && !myLocation.inMiddle)
  return isShown ? <span className={styles.cross} /> : null
})

const PressedPin = observer(({ press, map }: { press: LongPress; map: MapRenderer }) =>
  press.pin ? (
    <PinDropMarker map={map} position={press.pin}>
      <img src={marker} alt="" />
    </PinDropMarker>
  ) : null,
)

/**
 * Goes as soon as the map is complete, or 2000 milliseconds after the model was made. Once that
 * time is over it cannot return, even if the map is incomplete again.
 */
const Cover = observer(({ model }: { model: HomeMapModel }) =>
  model.covered ? (
    <div className={styles.cover}>
      <LoadingView text="正在加载地图..." />
    </div>
  ) : null,
)

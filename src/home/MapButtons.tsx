/*
 * Draws the buttons that lie over the home map and passes each tap on to the map, the page stack
 * or a command. What is shown follows from the model alone: whether a tool holds the map in
 * `work`, the mode, and whether the map shows a place. The exported component and the locating
 * button are observers, so they redraw when these values change and keep no state of their own.
 * Apart from the zoom buttons, each button gives a haptic tick before it acts.
 */
import {
  Cloudy,
  Fish,
  Folder,
  Layers,
  LocateFixed,
  MapPinPlus,
  Minus,
  Plus,
  Search,
  Star,
} from 'lucide-react'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { recordCatch } from '../catches/recordCatch'
import { usePageLife } from '../common/PageLife'
import type { MyLocation } from '../location/onMap/MyLocation'
import { requireSignIn } from '../navigation/requireSignIn'
import { push } from '../navigation/stack'
import { reportRetentionEvent } from '../net/usageLog'
import { openFolders } from '../objects/folders/openFolders'
import { tick } from '../platform/haptics'
import { openWeatherCloudMap } from '../weather/openWeatherCloudMap'
import type { HomeMapModel } from './HomeMapModel'
import styles from './MapButtons.module.css'
import { layersPanelPage } from './pages'
import { openFavouritesFromMap, openMapSearch } from './pickedPlaces'

export const MapButtons = observer(({ model }: { model: HomeMapModel }) => {
  const life = usePageLife()
  // One element for two spots: upper right while the map is free, lower right while a tool holds
  // it. The conditions exclude each other, so it never stands twice. With a tool at work and a
  // place shown, it is nowhere.
  const layers = <MapButton label="图层" icon={<Layers />} onClick={() => push(layersPanelPage)} />
  // A tool that has the whole map for itself has its own panel where these buttons are.
  const free = model.work === undefined
  // Marking and recording a catch stay possible during a recording, though that is a tool, too.
  // With a tool at work in the mode 'history', both values are false and the two buttons go.
  const isOutside = free || model.mode === 'recording'
  return (
    <>
      {free && (
        <div className={styles.upperRight}>
          <MapButton label="搜索" icon={<Search />} onClick={() => openMapSearch(model.map, model.press)} />
          {layers}
        </div>
      )}
      {!model.map.showsPlace && (
        <>
          <div className={styles.lowerLeft}>
            <MapButton label="文件夹" icon={<Folder />} onClick={() => openFolders()} />
            {isOutside && <MapButton label="标记" icon={<MapPinPlus />} onClick={model.pressMiddle} />}
            <MapButton label="云图" icon={<Cloudy />} onClick={() => openWeatherCloudMap(life)} />
            <MapButton label="收藏" icon={<Star />} onClick={() => openFavouritesFromMap(model.map)} />
          </div>
          <div className={styles.lowerRight}>
            {!free && layers}
            {isOutside && (
              <MapButton
                label="发渔获"
                icon={<Fish />}
                standsOut={model.overlays.some(({ atWater }) => atWater)}
                onClick={recordCatchFromMap}
              />
            )}
            <div className={`${styles.card} ${styles.zoom}`}>
              <button type="button" aria-label="放大" onClick={() => model.map.zoomBy(1)}>
                <Plus />
              </button>
              <button type="button" aria-label="缩小" onClick={() => model.map.zoomBy(-1)}>
                <Minus />
              </button>
            </div>
            <LocateButton myLocation={model.myLocation} locate={model.locate} />
          </div>
        </>
      )}
    </>
  )
})

/**
 * The sign-in check comes first, so that a user who does not sign in neither appears in the usage
 * log nor gets to `recordCatch`. The event therefore counts taps that went on, not all taps.
 */
async function recordCatchFromMap() {
  if (!(await requireSignIn({ quiet: true }))) return
  reportRetentionEvent('map_record_catch_click', '地图页点击发渔获')
  await recordCatch()
}

/**
 * An observer of its own, so that a change of `centered` or `locating.busy` redraws this button
 * and not the whole set.
 */
const LocateButton = observer(({ myLocation, locate }: { myLocation: MyLocation; locate: () => void }) => (
  <button
    type="button"
    aria-label="定位"
    aria-pressed={myLocation.centered}
    aria-busy={myLocation.locating.busy}
    className={`${styles.card} ${styles.locate}`}
    onClick={() => {
      tick()
      locate()
    }}
  >
    <LocateFixed />
  </button>
))

interface MapButtonProps {
  label: string
  icon: ReactNode
  standsOut?: boolean
  /**
   * What it returns is dropped. The promise of `recordCatchFromMap`, for one, is not awaited, so a
   * handler has to deal with its own failures.
   */
  onClick: () => unknown
}

function MapButton({ label, icon, standsOut = false, onClick }: MapButtonProps) {
  const tap = () => {
    // Before the action, so that the finger feels the tap at once even where the handler has to
    // wait.
    tick()
    onClick()
  }
  return (
    <button
      type="button"
      className={`${styles.card} ${styles.button} ${standsOut ? styles.standsOut : ''}`}
      onClick={tap}
    >
      {icon}
      {label}
    </button>
  )
}

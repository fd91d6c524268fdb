/*
 * Draws the map of the place picker with its search bar, results and round buttons laid over it.
 * Taps, chosen results and the locate button go to the model, which alone holds the picked place.
 * A reaction on the model's view then moves the camera, so nothing here moves the map directly.
 * The search text decides between address line and text field, and hides the round buttons while
 * it is set.
 */
import { Layers, LocateFixed, Search, X } from 'lucide-react'
import { reaction } from 'mobx'
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { AppTextField } from '../common/controls/AppTextField'
import { EmptyView, LoadView } from '../common/loading/loadStateViews'
import { useBackKey } from '../common/popups/useBackKey'
import type { EmbeddedMap } from '../map/EmbeddedMap'
import { EmbeddedMapView } from '../map/EmbeddedMapView'
import type { FoundPlace } from './api'
import type { LocationPrivacyModel } from './LocationPrivacyModel'
import styles from './PlacePickerMap.module.css'

type Props = { model: LocationPrivacyModel }

/** The pin stands on the picked place; a tap, a search or the locate button moves it. */
export const PlacePickerMap = observer(({ model }: Props) => {
  const [map, setMap] = useState<EmbeddedMap>()
  // Returning the reaction's disposer stops it on unmount, and before another one starts for a new
  // map or model.
  useEffect(() => {
    if (!map) return
    // Running at once catches a place that was known before the map was ready. There is no
    // previous view then, so the duration is 0. A picked place is shown at zoom 15 or closer: from
    // 12 the map goes to 15, while 17 stays 17. A rough position gets 12, as a closer view would
    // promise too much.
    return reaction(
      () => model.view,
      // To the first place the map jumps; only later ones are worth a visible move.
      (place, previous) =>
        place &&
        map.map.flyTo(place, {
          zoom: model.position ? Math.max(15, map.map.camera.zoom) : 12,
          duration: previous ? undefined : 0,
        }),
      { fireImmediately: true },
    )
  }, [map, model])
  return (
    <div className={styles.area}>
      <EmbeddedMapView
        kind={model.kind}
        center={model.start}
        markers={model.position && [{ id: 'picked', position: model.position }]}
        onTap={position => model.pickOnMap(position)}
        onReady={setMap}
      />
      <SearchBar model={model} />
      <SearchResults model={model} />
      {!model.searching && <RoundButtons model={model} />}
    </div>
  )
})

/**
 * Needs no observer, since it reads the model only when a button is pressed.
 */
const RoundButtons = ({ model }: Props) => (
  <div className={styles.buttons}>
    <button type="button" className={styles.button} aria-label="定位" onClick={() => model.locate()}>
      <LocateFixed />
    </button>
    <button type="button" className={styles.button} aria-label="切换地图" onClick={() => model.switchMap()}>
      <Layers />
    </button>
  </div>
)

const SearchBar = observer(({ model }: Props) => {
  // While the search is open, the back key closes it instead of leaving the page.
  useBackKey(model.searching, () => model.search.close())
  return (
    <div className={styles.search}>
      <Search className={styles.searchIcon} />
      {model.search.text === undefined ? (
        <button type="button" className={styles.address} onClick={() => model.search.open()}>
          {model.addressLine}
        </button>
      ) : (
        <>
          <AppTextField
            plain
            autoFocus
            className={styles.field}
            inputMode="search"
            hintText="搜索位置"
            value={model.search.text}
            onChanged={text => model.search.onSearchTextChanged(text)}
          />
          <button
            type="button"
            aria-label="关闭搜索"
            className={styles.close}
            onClick={() => model.search.close()}
          >
            <X />
          </button>
        </>
      )}
    </div>
  )
})

/**
 * An idle search draws nothing, so the map stays free before the first letter and after the field
 * is emptied. An empty list, in contrast, means that a search has ended without a find.
 */
const SearchResults = observer(({ model }: Props) => {
  const { found } = model.search
  if (found.status === 'idle') return null
  return (
    <div className={styles.results}>
      <LoadView state={found} shape="rows">
        {places =>
          places.length === 0 ? (
            <EmptyView text="没有找到相关位置" />
          ) : (
            places.map(place => <Result key={resultKey(place)} place={place} model={model} />)
          )
        }
      </LoadView>
    </div>
  )
})

/**
 * Places may share a name, so the coordinates are part of the key.
 */
const resultKey = ({ title, position }: FoundPlace) => `${title}${position.lat},${position.lng}`

/**
 * Empty parts are dropped before joining, so a place without a city shows its address with no
 * stray separator.
 */
const Result = ({ place, model }: Props & { place: FoundPlace }) => (
  <button type="button" className={styles.result} onClick={() => model.chooseResult(place)}>
    <strong>{place.title}</strong>
    <span>{[place.city, place.address].filter(Boolean).join(' | ')}</span>
  </button>
)

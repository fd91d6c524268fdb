/*
 * Ties one EmbeddedMap model to a React component, which makes the model on the first rendering
 * and keeps it from then on. Content flows down: after every rendering the props go to the model,
 * which ignores equal content. Camera rests and taps flow up to the page, converted to GCJ-02
 * whatever system the base map draws in.
 */
import { reaction } from 'mobx'
import { observer } from 'mobx-react-lite'
import { useEffect, useEffectEvent, useState } from 'react'
import { convertCoordinates, type Gcj02, type Position } from '../base/coordinates'
import { usePageLife } from '../common/PageLife'
import { EmbeddedMap, type EmbeddedMapContent } from './EmbeddedMap'
import styles from './EmbeddedMapView.module.css'
import { MapView } from './MapView'
import marker from './marker.svg'
import { SourceNotice } from './SourceNotice'

interface EmbeddedMapViewProps extends Partial<EmbeddedMapContent> {
  center?: Position
  zoom?: number
  /** No finger moves it. */
  still?: boolean
  /** A pin that stands in the middle while the map moves below it. */
  showCenterPin?: boolean
  /** Tells where the user is; the map then opens there. */
  locate?: () => Promise<Gcj02 | undefined>
  onCameraIdle?: (center: Gcj02) => void
  onTap?: (position: Gcj02) => void
  onReady?: (map: EmbeddedMap) => void
}

/** A small map that fills the element around it. */
export const EmbeddedMapView = observer((props: EmbeddedMapViewProps) => {
  const { kind = 'satellite', markers, polygons, iconStyle, fitToMarkers, zoom = 15 } = props
  const life = usePageLife()
  const content = { kind, markers, polygons, iconStyle, fitToMarkers }
  // The initializer runs for the first rendering only, so a later `center` or `zoom` doesn't move
  // the map.
  const [model] = useState(() => new EmbeddedMap(life, content, { center: props.center, zoom }))
  useEffect(() => model.show(content))

  const ready = useEffectEvent(async () => {
    props.onReady?.(model)
    const position = await props.locate?.()
    // The page may have ended while the position was awaited; without a position the map stays
    // where it opened.
    if (position && life.open) model.goToUser(position, zoom)
  })
  const rested = useEffectEvent((center: Position) =>
    props.onCameraIdle?.(convertCoordinates(center, 'gcj02')),
  )
  useEffect(() => {
    void ready()
    // The region is missing until the first tiles are there, so the first report waits for them.
    // The disposer that this gives ends the reports on unmounting.
    return reaction(
      () => model.map.region,
      () => rested(model.map.camera.center),
    )
  }, [model])

  return (
    <MapView
      map={model.map}
      still={props.still}
      onTap={({ position }) => props.onTap?.(convertCoordinates(position, 'gcj02'))}
    >
      <SourceNotice text={model.source?.sourcesNum} />
      {props.showCenterPin && <img src={marker} alt="" className={styles.centerPin} />}
    </MapView>
  )
})

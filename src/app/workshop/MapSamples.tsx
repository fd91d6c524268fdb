/*
 * Shows a satellite map with a pin that follows the taps. A tap on the map sets the position in
 * the state, and the marker is rendered again with it.
 */
import { useState } from 'react'
import { gcj02, type Position } from '../../base/coordinates'
import { usePageModel } from '../../common/PageLife'
import { EmbeddedMap } from '../../map/EmbeddedMap'
import { MapView } from '../../map/MapView'
import marker from '../../map/marker.svg'
import { PinDropMarker } from '../../map/PinDropMarker'
import { Sample } from './Sample'
import styles from './Workshop.module.css'

/**
 * Both the centre of the map and the first place of the pin, which therefore starts in the middle.
 */
const start = gcj02(24.4333, 118.1045)

/** A tap drops the pin anew. */
export function MapSamples() {
  // The view and the marker must get the map of the same model, or the pin would not belong to the
  // map that is tapped.
  const model = usePageModel(
    life => new EmbeddedMap(life, { kind: 'satellite' }, { center: start, zoom: 13 }),
  )
  const [position, setPosition] = useState<Position>(start)
  return (
    <Sample name="MapView, PinDropMarker">
      <div className={styles.panel}>
        <MapView map={model.map} onTap={tap => setPosition(tap.position)}>
          <PinDropMarker map={model.map} position={position}>
            <img src={marker} alt="" />
          </PinDropMarker>
        </MapView>
      </div>
    </Sample>
  )
}

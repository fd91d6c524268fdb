/*
 * Shows one marker on a small map of its own. The component passes each new marker to a model,
 * whose observable field feeds the drawing callback, so a changed look is redrawn without building
 * the map again. The map's centre comes from the first marker.
 */
import { observableRef } from 'mobx'
import { observer } from 'mobx-react-lite'
import { useEffect } from 'react'
import { makeModel } from '../../base/model'
import { type PageLife, usePageModel } from '../../common/PageLife'
import { baseMaps } from '../../map/BaseMaps'
import { MapRenderer } from '../../map/MapRenderer'
import { MapView } from '../../map/MapView'
import { SourceNotice } from '../../map/SourceNotice'
import styles from './MarkerMap.module.css'
import { type DrawnMarker, markerFeature, positionOf } from './markerFeature'
import { markerLayers } from './markerLayers'
import { markerPicture } from './markerPicture'

class MarkerMapModel {
  readonly map: MapRenderer

  constructor(
    life: PageLife,
    private marker: DrawnMarker,
  ) {
    // Tiles and layers are given as functions, so that the base map is looked up when the renderer
    // asks and not fixed here.
    this.map = new MapRenderer(
      life,
      {
        tiles: () => ({ base: baseMaps.base, roads: baseMaps.roads }),
        layers: () => markerLayers,
        picture: markerPicture,
      },
      { center: positionOf(marker), zoom: 16 },
    )
    // Only replacing the marker counts as a change; altering a field inside it would not redraw
    // anything. This has to come before draw, whose callback reads the marker and can be tracked
    // only once the field is observable.
    makeModel<this, 'marker'>(this, { marker: observableRef, map: false })
    this.map.draw('user-objects-source', 'wgs84', () => [markerFeature(this.marker)])
  }

  show(marker: DrawnMarker) {
    this.marker = marker
  }
}

/** A marker as it will stand on the home map: same place, same base map, drawn by the same layers. */
export const MarkerMap = observer(({ marker }: { marker: DrawnMarker }) => {
  const model = usePageModel(life => new MarkerMapModel(life, marker))
  useEffect(() => model.show(marker), [model, marker])
  return (
    <div className={styles.map}>
      <MapView map={model.map} still>
        <SourceNotice text={baseMaps.base?.sourcesNum} />
      </MapView>
    </div>
  )
})

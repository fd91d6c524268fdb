/*
 * Keeps the points of the last finished fetch and gives those of the switched-on types to the map
 * to draw. Nobody signed in counts as no types, and then no layer is listed, nothing is drawn and
 * nothing is fetched. `basis` spells out the types, so that whoever calls `refresh` can notice a
 * change of them while the view stays the same. A tap looks its point up among the same kept
 * points.
 */
import { observableRef, runInAction } from 'mobx'
import { makeModel } from '../../common/model'
import { text } from '../../common/values'
import { currentLocation } from '../../location/currentLocation'
import type { OverlayLayerId } from '../../map/layerCatalogue'
import type { MapRenderer } from '../../map/MapRenderer'
import type { MapHit, MapOverlay, MapRegion, MapSelection } from '../../map/mapOverlay'
import { reportRetentionEvent } from '../../net/usageLog'
import { tick } from '../../platform/haptics'
import { session } from '../../store/session'
import { openPlacePage } from '../../waters/openPlace'
import { pointTypeLabel } from '../../waters/place'
import { fetchPointGroups } from '../api'
import { dataLayers } from '../layers/DataLayers'
import { type PointFeature, pointOnMap } from './pointFeature'
import { pointIcon } from './pointIcons'

const kind = 'point'
/** From farther away there would be too many. */
const leastZoom = 7

/** Fishing places, shops and stations in view, of the types that the user has switched on. */
export class PointsOverlay implements MapOverlay {
  /**
   * Replaced as a whole by an answer and left alone by a refresh that gives up, so the earlier
   * points stay when the camera goes below zoom 7.
   */
  private points: readonly PointFeature[] = []

  constructor(
    private readonly map: MapRenderer,
    private readonly selection: MapSelection,
  ) {
    makeModel<this, 'map' | 'selection' | 'points'>(this, {
      map: false,
      selection: false,
      picture: false,
      points: observableRef,
    })
    // The kept points may still hold types that have just been switched off; filtering here hides
    // them without waiting for a fetch.
    map.draw('points-source', 'gcj02', () =>
      this.points
        .filter(({ type }) => this.types.includes(type))
        .map(point => pointOnMap(point, selection.includes(kind, point.id))),
    )
  }

  private get types(): number[] {
    return session.signedIn ? dataLayers.selectedPointTypes : []
  }

  get layers(): OverlayLayerId[] {
    return this.types.length > 0 ? ['points-small', 'points-img', 'fish-count'] : []
  }

  get basis(): string {
    return this.types.join()
  }

  readonly picture = pointIcon

  async refresh(region: MapRegion, signal: AbortSignal) {
    if (this.types.length === 0 || region.zoom < leastZoom) return
    const points = await fetchPointGroups(this.types, region, signal)
    // A request that was given up may still answer, and would put the points of an older region
    // over those of a newer one.
    if (signal.aborted) return
    runInAction(() => {
      this.points = points
    })
  }

  /** Only pictures take a tap, not the dots that stand for them from afar. */
  tapped({ layer, properties }: MapHit): boolean {
    const point = this.points.find(({ id }) => id === text(properties.pointId))
    // False leaves the tap to something else under the finger.
    if (layer !== 'points-img' || !point) return false
    const { id, type, name, position } = point
    reportRetentionEvent(
      'map_rendered_point_click',
      `地图要素点击:点位|分类=${dataLayers.nameOf(type) ?? pointTypeLabel(type, '点位')}|layer=${layer}|type=${type}|id=${id}`,
    )
    tick()
    this.selection.select(kind, id)
    this.map.flyTo(position)
    void openPlacePage({
      id,
      placeType: type,
      name: name || '未命名点位',
      position,
      userPosition: currentLocation.position,
      source: `map:${layer}`,
      properties: { ...point },
    })
    return true
  }
}

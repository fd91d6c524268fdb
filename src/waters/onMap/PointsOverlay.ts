import { makeModel } from '../../base/model'
import { catchChanges } from '../../caught/catchChanges'
import { currentLocation } from '../../location/currentLocation'
import { dataLayers } from '../../map/dataLayers/DataLayers'
import type { MapRenderer } from '../../map/MapRenderer'
import type { MapLayer } from '../../map/mapLayer'
import type { HomeMap, MapOverlay, MapSelection } from '../../map/mapOverlay'
import type { MapHit, MapRegion } from '../../map/mapReports'
import { reportRetentionEvent } from '../../net/usageLog'
import { tick } from '../../platform/haptics'
import { session } from '../../store/session'
import { openPlacePage } from '../openPlace'
import { placeKey, pointTypeLabel } from '../place'
import { fetchPointGroups, findKnownPoints } from './api'
import { PlacesInView } from './PlacesInView'
import { pointOnMap } from './pointFeature'
import { pointIcon } from './pointIcons'
import { pointLayers } from './pointLayers'

const kind = 'point'
/** From farther away there would be too many. */
const leastZoom = 7
/** The zoom from which on places show their pictures. */
const picturesFrom = 11

/** Fishing places, shops and stations in view, of the types that the user has switched on. */
export class PointsOverlay implements MapOverlay {
  private readonly points = new PlacesInView(findKnownPoints)

  private readonly map: MapRenderer
  private readonly selection: MapSelection

  constructor({ map, selection }: HomeMap) {
    this.map = map
    this.selection = selection
    makeModel<this, 'map'>(this, { map: false, picture: false })
    map.draw('points-source', 'gcj02', () =>
      this.points.all
        .filter(({ placeType }) => this.types.includes(placeType))
        .map(point => pointOnMap(point, selection.includes(kind, placeKey(point)))),
    )
  }

  private get types(): number[] {
    return session.signedIn ? dataLayers.selectedPointTypes : []
  }

  get layers(): MapLayer[] {
    return this.types.length > 0 ? pointLayers : []
  }

  get basis(): string {
    return `${this.types.join()} ${catchChanges.count}`
  }

  readonly picture = pointIcon

  async refresh(region: MapRegion, signal: AbortSignal) {
    const { types } = this
    if (types.length === 0 || region.zoom < leastZoom) return
    const asked = { ...region, types }
    await this.points.refresh(asked, fetchPointGroups(asked, signal), signal)
  }

  get lacksPlaces(): boolean {
    return this.types.length > 0 && this.points.areMissing
  }

  /**
   * A picture can be tapped, and so can a dot where there was no room for the picture. Dots cannot as long as the map
   * is too far away for pictures.
   */
  tapped({ layer, properties }: MapHit): boolean {
    const point = this.points.all.find(each => placeKey(each) === properties.key)
    const standsForAll = layer === 'points-small' && this.map.camera.zoom < picturesFrom
    if (standsForAll || !point) return false
    const { id, placeType: type, name, position } = point
    reportRetentionEvent(
      'map_rendered_point_click',
      `地图要素点击:点位|分类=${dataLayers.nameOf(type) ?? pointTypeLabel(type, '点位')}|layer=${layer}|type=${type}|id=${id}`,
    )
    tick()
    this.selection.select(kind, placeKey(point))
    this.map.flyTo(position)
    void openPlacePage({
      ...point,
      name: name || '未命名点位',
      userPosition: currentLocation.exactPosition,
      source: `map:${layer}`,
    })
    return true
  }
}

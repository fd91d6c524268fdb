import { makeAutoObservable } from 'mobx'
import type { Gcj02 } from '../common/coordinates'
import { haversineMeters } from '../common/distance'
import { baseMaps } from '../map/BaseMaps'
import { keepMapsFresh } from '../map/keepMapsFresh'
import { MapRenderer } from '../map/MapRenderer'
import type { MapOverlay } from '../map/mapOverlay'
import type { PageLife } from '../navigation/PageLife'
import { reportRetentionEvent } from '../net/usageLog'
import { MyLocation } from './overlays/MyLocation'
import { findStartCenter, usualCenter } from './startCamera'

const startZoom = 13
/** The map shows itself after this time even when its tiles do not come. */
const longestCover = 4000

export class HomeMapModel {
  readonly map: MapRenderer
  readonly myLocation: MyLocation
  /** Where the map opens is known, so that its first tiles are the right ones. */
  placed = false
  private coverTimeOver = false

  constructor(life: PageLife) {
    this.map = new MapRenderer(
      life,
      {
        tiles: () => ({ base: baseMaps.base, roads: baseMaps.roads }),
        layers: () => this.overlays.flatMap(overlay => overlay.layers),
        picture: name => this.overlays.map(overlay => overlay.picture?.(name)).find(Boolean),
      },
      { center: usualCenter, zoom: startZoom },
    )
    this.myLocation = new MyLocation(this.map)
    makeAutoObservable(this, { map: false, myLocation: false })
    reportRetentionEvent('map_home_view', '地图首页曝光')
    keepMapsFresh(baseMaps, life)
    life.after(longestCover, () => this.endCover())
    void findStartCenter(life, position => this.correct(position)).then(position => this.open(position))
  }

  get overlays(): MapOverlay[] {
    return [this.myLocation]
  }

  /** Over the map until its first picture is complete. */
  get covered(): boolean {
    return !this.map.complete && !this.coverTimeOver
  }

  private open(position: Gcj02 | undefined) {
    if (position) this.map.flyTo(position, { zoom: startZoom })
    this.placed = true
  }

  /** The measured position is often a little later than the map; it does not take the map from the user. */
  private correct(position: Gcj02) {
    if (this.map.movedByUser || haversineMeters(this.map.camera.center, position) < 50) return
    this.map.flyTo(position, { zoom: Math.max(this.map.camera.zoom, startZoom) })
  }

  private endCover() {
    this.coverTimeOver = true
  }
}

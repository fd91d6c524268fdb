import type { Gcj02 } from '../common/coordinates'
import { haversineMeters } from '../common/distance'
import { makeModel } from '../common/model'
import { baseMaps } from '../map/BaseMaps'
import type { MapTap } from '../map/fingers'
import { keepMapsFresh } from '../map/keepMapsFresh'
import { MapRenderer } from '../map/MapRenderer'
import { type MapOverlay, MapSelection } from '../map/mapOverlay'
import { usualCenter } from '../map/usualCenter'
import type { PageLife } from '../navigation/PageLife'
import { reportRetentionEvent } from '../net/usageLog'
import { dataLayers } from './layers/DataLayers'
import { LongPress } from './longPress'
import { handOverTap } from './mapTaps'
import { BanZoneOverlay } from './overlays/BanZoneOverlay'
import { MyLocation } from './overlays/MyLocation'
import { PointsOverlay } from './overlays/PointsOverlay'
import { WaterOverlay } from './overlays/WaterOverlay'
import { keepRegionFresh } from './regionRefresh'
import { findStartCenter } from './startCamera'

const startZoom = 13
/** The map shows itself after this time even when its tiles do not come. */
const longestCover = 4000

export class HomeMapModel {
  readonly map: MapRenderer
  readonly selection = new MapSelection()
  readonly myLocation: MyLocation
  readonly banZones: BanZoneOverlay
  readonly press: LongPress
  /** Every overlay of the app's map. */
  readonly overlays: readonly MapOverlay[]
  /** Known where to open; no tiles are asked for before. */
  placed = false
  private coverTimeOver = false

  constructor(life: PageLife) {
    this.map = new MapRenderer(
      life,
      {
        tiles: () => (this.placed ? { base: baseMaps.base, roads: baseMaps.roads } : {}),
        layers: () => this.overlays.flatMap(overlay => overlay.layers),
        picture: name => this.overlays.map(overlay => overlay.picture?.(name)).find(Boolean),
      },
      { center: usualCenter, zoom: startZoom },
    )
    this.myLocation = new MyLocation(life, this.map)
    this.press = new LongPress(life, this.map)
    this.banZones = new BanZoneOverlay(this.map)
    this.overlays = [
      new WaterOverlay(this.map, this.selection),
      this.banZones,
      new PointsOverlay(this.map, this.selection),
      this.myLocation,
    ]
    makeModel(this, {
      map: false,
      selection: false,
      myLocation: false,
      banZones: false,
      press: false,
      overlays: false,
    })

    reportRetentionEvent('map_home_view', '地图首页曝光')
    keepMapsFresh(baseMaps, life)
    dataLayers.keepCurrent(life)
    for (const overlay of this.overlays) keepRegionFresh(life, this.map, overlay)
    life.after(longestCover, () => this.endCover())
    void findStartCenter(life, position => this.correct(position)).then(position => this.open(position))
  }

  /** Until its first picture is complete. */
  get covered(): boolean {
    return !this.map.complete && !this.coverTimeOver
  }

  tap(tap: MapTap) {
    this.press.clear()
    if (!handOverTap(this.map, this.overlays, tap)) this.selection.clear()
  }

  private open(position: Gcj02 | undefined) {
    this.placed = true
    if (position) this.map.flyTo(position, { zoom: startZoom, duration: 0 })
  }

  /** The measured position often comes a little later than the map; it does not take the map from the user. */
  private correct(position: Gcj02) {
    if (this.map.movedByUser || haversineMeters(this.map.camera.center, position) < 50) return
    this.map.flyTo(position, { zoom: Math.max(this.map.camera.zoom, startZoom) })
  }

  private endCover() {
    this.coverTimeOver = true
  }
}

import { reaction } from 'mobx'
import type { Gcj02, Position } from '../base/coordinates'
import { makeModel } from '../base/model'
import { haversineMeters } from '../common/distance'
import type { PageLife } from '../common/PageLife'
import { MyLocation } from '../location/onMap/MyLocation'
import { baseMaps } from '../map/BaseMaps'
import { dataLayers } from '../map/dataLayers/DataLayers'
import { homeMap } from '../map/homeMap'
import { keepMapsFresh } from '../map/keepMapsFresh'
import { type Flight, MapRenderer } from '../map/MapRenderer'
import { type HomeMap, type MapMode, type MapOverlay, MapSelection, type MapWork } from '../map/mapOverlay'
import type { MapTap } from '../map/mapReports'
import type { ShownTiles } from '../map/tiles/RasterLayers'
import { usualCenter } from '../map/usualCenter'
import { reportRetentionEvent } from '../net/usageLog'
import { findStartCenter } from './findStartCenter'
import { LongPress } from './LongPress'
import { layersIn, workOn } from './mapMode'
import { handOverTap } from './mapTaps'
import { keepRegionFresh } from './regionRefresh'

const startZoom = 13
/** The map shows itself after this time even when its tiles do not come. */
const longestCover = 4000

export class HomeMapModel implements HomeMap {
  readonly map: MapRenderer
  readonly selection = new MapSelection()
  readonly press: LongPress
  /** One for each of the features, in their order. */
  readonly overlays: readonly MapOverlay[]
  /** Known where to open; no tiles are asked for before. */
  placed = false
  private coverTimeOver = false
  private journeysToUser = 0

  constructor(
    readonly life: PageLife,
    openOverlays: (home: HomeMap) => MapOverlay[],
  ) {
    this.map = new MapRenderer(
      life,
      {
        tiles: () => (this.placed ? this.tiles : {}),
        layers: () => this.overlays.flatMap(overlay => layersIn(this.mode, overlay)),
        picture: name => this.overlays.map(overlay => overlay.picture?.(name)).find(Boolean),
      },
      { center: usualCenter, zoom: startZoom },
    )
    this.press = new LongPress(life, this.map)
    this.overlays = openOverlays(this)
    makeModel(this, { map: false, overlays: false, overlay: false })

    reportRetentionEvent('map_home_view', '地图首页曝光')
    keepMapsFresh(baseMaps, life)
    dataLayers.keepCurrent(life)
    for (const overlay of this.overlays) {
      // The map follows a recording for hours, and nobody looks around on it.
      const wanted = () => this.mode !== 'recording' && layersIn(this.mode, overlay).length > 0
      keepRegionFresh(life, this.map, overlay, wanted)
    }
    life.onBack(() => this.leaveWork())
    life.onEnd(
      reaction(
        () => this.mode,
        () => this.press.clear(),
      ),
    )
    life.after(longestCover, () => this.endCover())
    void findStartCenter(life, position => this.correct(position)).then(position => this.open(position))
    homeMap.opened(this)
  }

  overlay<O extends MapOverlay>(kind: new (home: HomeMap) => O): O {
    return this.overlays.find(each => each instanceof kind) as O
  }

  /** What has taken the map over. */
  get work(): MapWork | undefined {
    return workOn(this.overlays)
  }

  get mode(): MapMode {
    return this.work?.mode ?? 'browsing'
  }

  /** Until its first picture is complete. */
  get covered(): boolean {
    return !this.map.complete && !this.coverTimeOver
  }

  tap(tap: MapTap) {
    this.press.clear()
    if (this.work) return this.work.tapped?.(tap)
    if (!handOverTap(this.map, this.overlays, tap)) this.selection.clear()
  }

  /** Whoever records a track, or is about to, has the phone in his hand and means nothing by it. */
  longPress({ position }: MapTap) {
    const { work } = this
    if (!work || work.mode === 'history') this.pressAt(position)
  }

  /** Whoever measures sets a point with every touch. */
  pressAt(position: Position) {
    if (this.mode !== 'measuring') this.press.press(position)
  }

  private get tiles(): ShownTiles {
    const history = this.overlays.map(({ tiles }) => tiles).find(Boolean)
    return { base: baseMaps.base, roads: baseMaps.roads, history }
  }

  private leaveWork(): boolean {
    const { work } = this
    work?.leave?.()
    return work?.leave !== undefined
  }

  locate() {
    if (this.work?.locate) this.work.locate()
    else void this.overlay(MyLocation).locate()
  }

  private open(position: Gcj02 | undefined) {
    this.placed = true
    if (position) this.showUser(position, { zoom: startZoom, duration: 0 })
  }

  /** The measured position often comes later than the map. */
  private correct(position: Gcj02) {
    if (haversineMeters(this.map.camera.center, position) < 50) return
    this.showUser(position, { zoom: Math.max(this.map.camera.zoom, startZoom) })
  }

  /** Takes the map from nobody who has moved it meanwhile, or found a place on it. */
  private showUser(position: Gcj02, flight: Flight) {
    if (this.map.journeys !== this.journeysToUser) return
    this.map.flyTo(position, flight)
    this.journeysToUser = this.map.journeys
  }

  private endCover() {
    this.coverTimeOver = true
  }
}

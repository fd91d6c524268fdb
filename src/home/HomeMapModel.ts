import { observableRef, reaction } from 'mobx'
import type { ComponentType } from 'react'
import { convertCoordinates, type Gcj02, type Position, readGcj02 } from '../base/coordinates'
import { makeModel } from '../base/model'
import { number, record } from '../base/readers'
import type { PageLife } from '../common/PageLife'
import { doubtOf } from '../location/locationFix'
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
import { keepTrying } from '../net/keepTrying'
import { reportRetentionEvent } from '../net/usageLog'
import { endStartup, startupDone } from '../platform/startupDone'
import { haversineMeters } from '../shared/distance'
import { carryOver } from '../store/carriedOver'
import { findStartCenter } from './findStartCenter'
import { type FoundPlace, LongPress } from './LongPress'
import { handOverTap, layersIn, workOn } from './overlays'
import { keepRegionFresh } from './regionRefresh'

/** All that lies on the map besides its tiles and the user's own position. */
interface Features {
  openOverlays: (home: HomeMap) => MapOverlay[]
  /** What they show over the map. */
  FeatureSheets: ComponentType<{ map: MapRenderer; overlays: readonly MapOverlay[]; press: LongPress }>
}

const readView = record({ center: readGcj02, zoom: number })

const startZoom = 13
/** Milliseconds after which the map shows even if its tiles have not come. */
const longestCover = 2000

export class HomeMapModel implements HomeMap {
  readonly map: MapRenderer
  readonly selection = new MapSelection()
  readonly press: LongPress
  readonly myLocation: MyLocation
  /** Loaded after the map's first picture, which they would delay. */
  features?: Features
  /** One for each of the features, in their order. */
  featureOverlays: readonly MapOverlay[] = []
  /** Whether it is settled where the map opens; no tiles are asked for before. */
  placed = false
  private coverTimeOver = false
  private journeysToUser = 0

  constructor(
    readonly life: PageLife,
    loadFeatures: () => Promise<Features>,
  ) {
    this.map = new MapRenderer(
      life,
      {
        tiles: () => (this.placed ? this.tiles : {}),
        layers: () => this.overlays.flatMap(overlay => layersIn(this.mode, overlay)),
        lacksPlaces: () => this.overlays.some(overlay => overlay.lacksPlaces),
        picture: name => this.overlays.map(overlay => overlay.picture?.(name)).find(Boolean),
      },
      { center: usualCenter, zoom: startZoom },
    )
    this.press = new LongPress(life)
    this.myLocation = new MyLocation(this)
    makeModel(this, { map: false, features: observableRef, featureOverlays: observableRef, overlay: false })

    reportRetentionEvent('map_home_view', '地图首页曝光')
    keepMapsFresh(baseMaps, life)
    life.onBack(() => this.leaveWork())
    life.onEnd(
      reaction(
        () => this.mode,
        () => this.press.clear(),
      ),
    )
    life.after(longestCover, () => this.endCover())
    const view = carryOver('map', readView, () => this.ownView)
    if (view) {
      this.placed = true
      this.map.flyTo(view.center, { zoom: view.zoom, duration: 0 })
    }
    void findStartCenter(life, position => this.correct(position)).then(position => this.open(position))
    void this.openFeatures(loadFeatures)
  }

  private async openFeatures(load: () => Promise<Features>) {
    const { life } = this
    await startupDone
    const features = await keepTrying(load, () => true, life.signal).catch(() => undefined)
    if (!features || !life.open) return
    const overlays = features.openOverlays(this)
    // Once all exist, so that each can react to a recording that still runs since the last start.
    this.show(features, overlays)
    dataLayers.keepCurrent(life)
    for (const overlay of overlays) {
      // A recording moves the map for hours, and each new region would be asked for.
      const wanted = () => this.mode !== 'recording' && layersIn(this.mode, overlay).length > 0
      keepRegionFresh(life, this.map, overlay, wanted)
    }
    homeMap.opened(this)
  }

  private show(features: Features, overlays: readonly MapOverlay[]) {
    this.features = features
    this.featureOverlays = overlays
  }

  get overlays(): readonly MapOverlay[] {
    return [...this.featureOverlays, this.myLocation]
  }

  overlay<O extends MapOverlay>(kind: new (home: HomeMap) => O): O {
    return this.overlays.find(each => each instanceof kind) as O
  }

  /** The tool that has the whole map for itself, such as measuring; missing while the user looks around. */
  get work(): MapWork | undefined {
    return workOn(this.overlays)
  }

  get mode(): MapMode {
    return this.work?.mode ?? 'browsing'
  }

  /** Whether "正在加载地图" still hides the map. */
  get covered(): boolean {
    return !this.map.complete && !this.coverTimeOver
  }

  tap(tap: MapTap) {
    this.press.clear()
    if (this.work) return this.work.tapped?.(tap)
    if (!handOverTap(this.map, this.overlays, tap)) this.selection.clear()
  }

  /** Presses happen by accident while the user walks with the phone in his hand and records a track. */
  longPress({ position }: MapTap) {
    const { work } = this
    if (!work || work.mode === 'history') this.pressAt(position)
  }

  /** Marks where the user is, if the map stands there or follows him, and else its middle. */
  pressMiddle() {
    if (this.mode === 'recording' || this.myLocation.inMiddle) void this.pressUser()
    else this.pressAt(this.map.camera.center, { isMapMiddle: true, markUser: this.pressUser })
  }

  private async pressUser() {
    const isSecondTap = this.myLocation.locating.busy
    const user = await this.myLocation.find()
    if (user) this.pressAt(user.gcj02, { doubt: doubtOf(user) })
    else if (!isSecondTap && this.mode === 'browsing')
      this.pressAt(this.map.camera.center, { isMapMiddle: true })
  }

  /** Does nothing while measuring, where every touch sets a point. */
  private pressAt(position: Position, found?: FoundPlace) {
    if (this.mode === 'measuring') return
    this.press.press(position, found)
    // The sheet comes with the features, which load when the start is over.
    endStartup()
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
    else void this.myLocation.locate()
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

  /** Does nothing once the map has gone elsewhere, or a tool needs it where it is. */
  private showUser(position: Gcj02, flight: Flight) {
    if (this.ownView || this.work) return
    this.map.flyTo(position, flight)
    this.journeysToUser = this.map.journeys
  }

  /** Where the user has moved the map, or a search has; missing while it follows the phone. */
  private get ownView() {
    const { camera, journeys } = this.map
    if (journeys === this.journeysToUser) return undefined
    return { center: convertCoordinates(camera.center, 'gcj02'), zoom: camera.zoom }
  }

  private endCover() {
    this.coverTimeOver = true
  }
}

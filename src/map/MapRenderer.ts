import type { Feature, FeatureCollection } from 'geojson'
import type { Map as Engine, GeoJSONSource, PaddingOptions, PointLike } from 'maplibre-gl'
import { autorun, observableRef, when } from 'mobx'
import {
  boxContains,
  convertCoordinates,
  convertGeoJson,
  type Position,
  type System,
} from '../base/coordinates'
import { makeModel } from '../base/model'
import type { PageLife } from '../common/PageLife'
import { endStartup } from '../platform/startupDone'
import { cameraFlyDurationByPixels, flyDurationForDistance } from './flight'
import type { MapLayer } from './mapLayer'
import type { MapHit, MapRegion } from './mapReports'
import type { Gap } from './tiles/GapWatch'
import type { Lack, RasterLayers, ShownTiles } from './tiles/RasterLayers'
import { tileServers } from './tiles/tileServers'

export interface Camera {
  center: Position
  zoom: number
  /** Degrees clockwise from north. */
  bearing: number
}

export interface Flight {
  zoom?: number
  bearing?: number
  /** Milliseconds; as long as the way asks for unless told otherwise. */
  duration?: number
  /** Pixels that something covers on each side; the place comes to the middle of the rest. */
  inset?: PaddingOptions
}

/** What a map shows, as functions of observable state: whenever that changes, the map follows. */
interface MapContent {
  tiles: () => ShownTiles
  layers: () => readonly MapLayer[]
  /** The address of a picture that a layer names. */
  picture?: (name: string) => string | undefined
  /** Whether what lies in view is unknown in part, as the server can't be asked. */
  lacksPlaces?: () => boolean
}

/** Goes with a move of the camera after which no data of the new region are loaded. */
const aside = { aside: true }

/** Pixels by which a tap may miss a sign or a line. */
const reach = 12

/**
 * One map. It keeps what was declared, whether or not the engine runs yet, and brings positions of every
 * system into that of the base map.
 */
export class MapRenderer {
  camera: Camera
  /** Who is moving the camera; missing while it stands still. */
  moving?: 'user' | 'app'
  /** A finger lies on the map; until it leaves, the engine stops every flight. */
  held = false
  /** A sheet is open, and its place stays in sight above it. */
  showsPlace = false
  /** Pixels that a panel covers at the top. */
  private panel = 0
  signsFade = true
  /** The first picture has all its tiles. */
  complete = false
  private gap?: Gap
  /** What was shown when all tiles had last come or failed. */
  settledTiles: ShownTiles = {}
  private dataMayCome = false
  /** Where a flight of the app's ends, and when by `performance.now()`. One that only comes nearer has no place. */
  private destination?: {
    place?: Position
    zoom: number
    bearing?: number
    inset?: PaddingOptions
    at?: number
  }
  /** Counts how often the user or the app has moved the camera. */
  journeys = 0
  restingRegion?: MapRegion
  engine?: Engine
  private rasters?: RasterLayers

  constructor(
    private readonly life: PageLife,
    readonly content: MapContent,
    start: { center: Position; zoom: number },
  ) {
    this.camera = { ...start, bearing: 0 }
    makeModel<this, 'rasters' | 'panel'>(this, {
      camera: observableRef,
      restingRegion: observableRef,
      settledTiles: observableRef,
      engine: observableRef,
      rasters: false,
      panel: false,
      content: false,
      drawn: false,
      sharp: false,
    })
  }

  /** The engine is there: moves are seen, and the size of the map is known. */
  get running(): boolean {
    return this.engine !== undefined
  }

  /** Every tile in view has been loaded. */
  get drawn(): boolean {
    return this.engine?.areTilesLoaded() ?? false
  }

  /** What is in view is as fine as it should be; without a network it may be coarse or lack parts. */
  get sharp(): boolean {
    return this.rasters?.sharp ?? false
  }

  /** Missing while the whole view is known, or may be in a moment. */
  get lack(): Lack | undefined {
    const { base, history = base } = this.content.tiles()
    if (history && tileServers.of(history).state !== 'answers') return 'unreached'
    return this.gap === 'late' ? undefined : this.gap
  }

  /** Where the camera came to rest; missing until the first tiles are there, as data must not hold them up. */
  get region(): MapRegion | undefined {
    return this.dataMayCome ? this.restingRegion : undefined
  }

  letDataCome() {
    this.dataMayCome = true
    endStartup()
  }

  showPicture() {
    this.complete = true
  }

  learnGap(gap: Gap | undefined) {
    this.gap = gap
  }

  settle() {
    this.settledTiles = this.content.tiles()
  }

  /** The coordinate system that is drawn in: that of the base map. */
  get system(): System {
    return this.content.tiles().base?.coordinateType ?? 'gcj02'
  }

  /**
   * Declares what a source holds, once. The features follow from observable state, such as an overlay's
   * records and the selection, and are drawn again whenever that changes.
   */
  draw(source: string, system: System, features: () => Feature[]) {
    const follow = () => {
      if (!this.engine) return
      const collection: FeatureCollection = { type: 'FeatureCollection', features: features() }
      setSourceData(this.engine, source, convertGeoJson(collection, system, this.system))
    }
    this.life.onEnd(autorun(follow))
  }

  hold(held: boolean) {
    this.held = held
  }

  /** The camera begins to move. */
  setOut(who: 'user' | 'app') {
    this.moving = who
    if (who === 'user') this.journeys++
  }

  arrive(region = this.restingRegion) {
    this.moving = undefined
    this.destination = undefined
    this.restingRegion = region
  }

  /** Slides to a place near the view, and zooms out on the way to one far away. `event` goes along with the move. */
  flyTo(target: Position, { zoom, bearing = 0, duration, inset }: Flight = {}, event?: object) {
    const { camera, engine, system } = this
    const center = convertCoordinates(target, system)
    if (!engine) {
      this.camera = { center, zoom: zoom ?? camera.zoom, bearing }
      this.journeys++
      return
    }
    const { x, y } = engine.project(lngLat(center))
    const { clientWidth: width, clientHeight: height } = engine.getContainer()
    const near = Math.abs(x - width / 2) < 2 * width && Math.abs(y - height / 2) < 2 * height
    const usual =
      near && zoom === undefined
        ? cameraFlyDurationByPixels(camera.center, center, camera.zoom)
        : flyDurationForDistance(camera.center, center)
    const move = {
      center: lngLat(center),
      zoom: zoom ?? this.destination?.zoom ?? camera.zoom,
      bearing,
      duration: duration ?? usual,
      offset: middleWithin(inset),
    }
    if (near) engine.easeTo(move, event)
    else engine.flyTo(move, event)
    this.sent({ place: target, zoom: move.zoom, bearing, inset, at: performance.now() + move.duration })
  }

  /**
   * When the map's size or system has changed, the engine would still fly to where the place was before. Gives whether
   * there is such a flight.
   */
  flyOn(): boolean {
    const { destination, journeys } = this
    if (!destination?.place) return false
    const { place, at = 0, ...flight } = destination
    this.flyTo(place, { ...flight, duration: Math.max(0, at - performance.now()) })
    this.journeys = journeys
    return true
  }

  leaveRoom(panel: number) {
    this.panel = panel
  }

  private showPlace(shown: boolean) {
    this.showsPlace = shown
  }

  /**
   * Moves a place to the middle of what a sheet of this height leaves free. The function that it gives moves the map
   * back, unless the map has been moved since.
   */
  keepAboveSheet(place: Position, height: number): () => void {
    let stood: Position | undefined
    let { journeys } = this
    const { bearing } = this.destination ?? this.camera
    const lift = () => {
      const { moving, destination, camera, engine, restingRegion: region } = this
      if (!engine || journeys !== this.journeys) return
      const { panel } = this
      const free = engine.getContainer().clientHeight - height - panel
      const y = engine.project(lngLat(convertCoordinates(place, this.system))).y - panel
      if (!moving && y > 0.25 * free && y < 0.85 * free) return
      stood = destination?.place ?? camera.center
      // The map will soon move back, so no data are loaded for this view, unless it was on its way to another region.
      const { zoom = camera.zoom } = destination ?? {}
      const isLoaded = region?.zoom === zoom && boxContains(region.box, place)
      this.flyTo(
        place,
        { bearing, inset: { top: panel, bottom: height } },
        !moving || isLoaded ? aside : undefined,
      )
      journeys = this.journeys
    }
    this.showPlace(true)
    const stopWaiting = when(() => !this.held, lift)
    return () => {
      stopWaiting()
      this.showPlace(false)
      if (stood && journeys === this.journeys) this.flyTo(stood, { bearing, duration: 300 })
    }
  }

  /** Brings all these places into view, with some pixels to spare on every side, or so many on each. */
  fit(
    places: readonly Position[],
    {
      inset,
      maxZoom = 24,
      duration = 500,
    }: { inset: number | PaddingOptions; maxZoom?: number; duration?: number },
  ) {
    const points = places.map(place => lngLat(convertCoordinates(place, this.system)))
    if (!this.engine || points.length === 0) return
    const longitudes = points.map(([lng]) => lng)
    const latitudes = points.map(([, lat]) => lat)
    const bounds: [number, number, number, number] = [
      least(longitudes),
      least(latitudes),
      greatest(longitudes),
      greatest(latitudes),
    ]
    // The first picture shows all of them at once; later the camera moves there visibly.
    const inSight = this.complete ? duration : 0
    const closest = this.engine.cameraForBounds(bounds, { padding: inset, maxZoom })?.zoom ?? maxZoom
    this.engine.fitBounds(bounds, { padding: inset, maxZoom: legible(closest), duration: inSight })
    this.journeys++
  }

  /** To the next whole level that the base map has tiles for; quick taps add up. */
  zoomBy(step: 1 | -1) {
    const { engine } = this
    if (!engine) return
    const from = this.destination?.zoom ?? this.camera.zoom
    const sharpest = this.content.tiles().base?.zoomMax ?? engine.getMaxZoom()
    const zoom =
      step > 0
        ? Math.max(from, Math.min(sharpest, Math.floor(from + 0.01) + 1))
        : Math.max(engine.getMinZoom(), Math.ceil(from - 0.01) - 1)
    engine.easeTo({ zoom, duration: 300 })
    this.sent({ zoom })
  }

  /** Called after the engine has begun to move: it first ends its last flight, which would remove the note. */
  private sent(destination: MapRenderer['destination']) {
    this.journeys++
    if (this.engine?.isMoving()) this.destination = destination
  }

  /**
   * Signs fade in unless told otherwise, and so does one that moves, each time. The map is drawn without a rest
   * meanwhile, which empties the battery of whoever watches it for hours.
   */
  letSignsFade(fading: boolean) {
    this.signsFade = fading
  }

  /** Where a place lies on the map's element, in pixels; follows the camera. */
  pointOf(position: Position): { x: number; y: number } | undefined {
    return this.camera && this.engine?.project(lngLat(convertCoordinates(position, this.system)))
  }

  /** Infinite as long as the size of the map isn't known. */
  pixelsFromMiddle(position: Position): number {
    const point = this.pointOf(position)
    const middle = this.pointOf(this.camera.center)
    return point && middle ? Math.hypot(point.x - middle.x, point.y - middle.y) : Number.POSITIVE_INFINITY
  }

  /**
   * What is drawn at a point, the topmost first. What lies exactly there comes before what lies only near, except for
   * areas: they come after signs near the point, as they are large enough to be tapped elsewhere.
   */
  hitsAt({ x, y }: { x: number; y: number }): MapHit[] {
    const { engine, system } = this
    if (!engine) return []
    const { lat, lng } = engine.unproject([x, y])
    const exact: PointLike = [x, y]
    const around: [PointLike, PointLike] = [
      [x - reach, y - reach],
      [x + reach, y + reach],
    ]
    const hitsOf = (layer: string, place: PointLike | [PointLike, PointLike]) =>
      engine
        .queryRenderedFeatures(place, { layers: [layer] })
        .map(({ properties }): MapHit => ({ layer, properties, position: { lat, lng, system } }))
    const hits: MapHit[] = []
    const fromAreaOn: MapHit[] = []
    const near: MapHit[] = []
    const shown = this.content.layers().filter(({ id }) => engine.getLayer(id))
    for (const { id, type } of shown.toSorted((a, b) => b.order - a.order)) {
      const met = hitsOf(id, exact)
      if (type !== 'fill') near.push(...hitsOf(id, around))
      else if (met.length > 0) fromAreaOn.push(...near.splice(0), ...met.splice(0))
      const isCovered = fromAreaOn.length > 0 && type !== 'symbol'
      ;(isCovered ? fromAreaOn : hits).push(...met)
    }
    return [...hits, ...fromAreaOn, ...near]
  }

  /** For the map's element, which makes the engine and ends it. */
  use(engine?: Engine, rasters?: RasterLayers) {
    this.engine = engine
    this.rasters = rasters
  }
}

// Shapes have more points than a call takes arguments.
const least = (values: number[]) => values.reduce((a, b) => Math.min(a, b))
const greatest = (values: number[]) => values.reduce((a, b) => Math.max(a, b))

/**
 * Before the tiles of the next zoom come, at half a step, the last ones are drawn 1.4 times as large, and their names
 * look coarse. From a quarter of a step on the map rather shows a little more.
 */
function legible(zoom: number): number {
  const level = Math.floor(zoom)
  return zoom - level < 0.5 ? Math.min(zoom, level + 0.25) : zoom
}

/** Pixels, to the right and down, from the middle of the map to the middle of its uncovered part. */
const middleWithin = ({
  left = 0,
  right = 0,
  top = 0,
  bottom = 0,
}: Partial<PaddingOptions> = {}): [number, number] => [(left - right) / 2, (top - bottom) / 2]

const lngLat = ({ lng, lat }: Position): [number, number] => [lng, lat]

function setSourceData(engine: Engine, id: string, data: FeatureCollection) {
  const source = engine.getSource<GeoJSONSource>(id)
  if (source) void source.setData(data)
  else engine.addSource(id, { type: 'geojson', data, ...drawing })
}

const drawing = { maxzoom: 18, buffer: 128, tolerance: 0.375 }

/*
 * Stands in for the MapLibre engine: it records sources, layers and the camera in plain fields
 * that a test reads back, and fires the events that a move causes. Time plays no part. A flight is
 * only noted by `easeTo` and reaches its target when the test calls `land`, which goes through
 * `jumpTo` like every other move. Places are projected linearly, 400 pixels to a degree at any
 * zoom, so expected positions can be worked out by hand.
 */
import type { FeatureCollection } from 'geojson'
import type { Map as Engine } from 'maplibre-gl'

type Listener = (event: { originalEvent?: unknown }) => void
interface Flight {
  center?: [number, number]
  zoom?: number
  /** Pixels between the middle of the view and the place after the flight. */
  offset?: [number, number]
}
interface Layer {
  id: string
  source?: string
  layout?: { visibility?: string }
  paint?: Record<string, unknown>
  metadata?: unknown
}

/** Pixels of the view, which is square. */
const side = 400

/** Keeps what a map puts on the engine, for tests without a screen: a view one degree wide and high. */
export class FakeEngine {
  layers: Layer[] = []
  sources = new Map<string, { type: string; data?: FeatureCollection; tiles?: string[] }>()
  center = { lng: 118.08, lat: 24.45 }
  zoom = 13
  /**
   * Set from `easeTo` until a landing or a jump; `isMoving` reports just this.
   */
  private flight?: { to: Flight; event?: object }
  private listeners: [type: string, listener: Listener, once: boolean][] = []

  get asEngine(): Engine {
    // The cast hides that only the members below exist. A test that needs another engine method
    // has to add it to the instance.
    return this as unknown as Engine
  }

  on = (type: string, listener: Listener) => void this.listeners.push([type, listener, false])
  once = (type: string, listener: Listener) => void this.listeners.push([type, listener, true])
  off = (type: string, listener: Listener) => {
    this.listeners = this.listeners.filter(each => each[0] !== type || each[1] !== listener)
  }
  fire(type: string, event = {}) {
    // Listeners are picked before any is called, so one added meanwhile doesn't hear this event.
    // Those for a single event are dropped first, so a nested `fire` can't call them twice.
    const heard = this.listeners.filter(([each]) => each === type)
    this.listeners = this.listeners.filter(each => !(heard.includes(each) && each[2]))
    for (const [, listener] of heard) listener(event)
  }

  getSource(id: string) {
    const source = this.sources.get(id)
    return source && { setData: (data: FeatureCollection) => void this.sources.set(id, { ...source, data }) }
  }
  addSource = (id: string, source: { type: string }) => void this.sources.set(id, source)
  removeSource = (id: string) => void this.sources.delete(id)

  isSourceLoaded = () => true
  triggerRepaint() {}
  /** One tile covers the world. */
  private worldTile = { wrap: 0, canonical: { x: 0, y: 0, z: 0 } }
  private readonly tiles = {
    getIds: () => ['world'],
    getRenderableIds: () => ['world'],
    getVisibleCoordinates: () => [this.worldTile],
    update: () => {},
    pause: () => {},
  }
  /** All sources have the same. */
  style = { tileManagers: new Proxy({}, { get: () => this.tiles }) }
  getLayer = (id: string) => this.layers.find(layer => layer.id === id)
  getLayersOrder = () => this.layers.map(layer => layer.id)
  removeLayer(id: string) {
    this.layers = this.layers.filter(layer => layer.id !== id)
  }
  addLayer(layer: Layer, before?: string) {
    // The array runs from the bottom layer to the topmost: a layer goes directly below `before`,
    // or on top without it.
    const index = before ? this.layers.findIndex(each => each.id === before) : this.layers.length
    this.layers.splice(index, 0, layer)
  }
  setLayoutProperty(id: string, name: string, value: string) {
    const layer = this.getLayer(id)
    if (layer) layer.layout = { ...layer.layout, [name]: value }
  }

  setPaintProperty(id: string, name: string, value: unknown) {
    const layer = this.getLayer(id)
    if (layer) layer.paint = { ...layer.paint, [name]: value }
  }
  setMinZoom() {}
  setMaxZoom() {}
  setMissingStyleImageResolver() {}
  getZoom = () => this.zoom
  getMinZoom = () => 3
  getMaxZoom = () => 19
  isMoving = () => this.flight !== undefined

  getContainer = () => ({ clientWidth: side, clientHeight: side })
  unproject = () => this.center
  /**
   * With the middle at 118.08, longitude 118.33 gives x = (0.25 + 0.5) * 400 = 300. Latitude is
   * subtracted the other way round, as y grows downwards.
   */
  project = ([lng, lat]: [number, number]) => ({
    x: (lng - this.center.lng + 0.5) * side,
    y: (this.center.lat - lat + 0.5) * side,
  })
  /** A flight lasts until the test lets it land. */
  easeTo(to: Flight, event?: object) {
    // A flight under way first ends at its own target. This must come before the new one is noted,
    // because landing clears `flight`.
    this.land()
    this.flight = { to, event }
    this.fire('movestart')
  }
  flyTo = this.easeTo
  /** A flight that is under way leads to where the middle was before, here a quarter of a view away. */
  becomeLower() {
    const [lng, lat] = this.flight?.to.center ?? []
    if (lng && lat) this.flight!.to.center = [lng, lat + 0.25]
    this.fire('resize')
  }
  land() {
    const { flight } = this
    this.flight = undefined
    if (!flight) return
    const { center = [this.center.lng, this.center.lat], zoom, offset: [x, y] = [0, 0] } = flight.to
    // The offset says where the place shall stand relative to the middle, so the middle moves the
    // opposite way. For latitude 20 and an offset of -100 pixels down, the middle becomes 20 - 100
    // / 400 = 19.75, and the place stands 100 pixels above it.
    this.jumpTo({ center: [center[0] - x / side, center[1] + y / side], zoom }, flight.event)
  }
  getBearing = () => 0
  getCenter = () => this.center
  getBounds() {
    const { lng, lat } = this.center
    return {
      toArray: () => [
        [lng - 0.5, lat - 0.5],
        [lng + 0.5, lat + 0.5],
      ],
    }
  }
  jumpTo({ center: [lng, lat], zoom = this.zoom }: { center: [number, number]; zoom?: number }, event = {}) {
    // Cleared without landing, so a drag breaks off a flight, and listeners already find the
    // engine at rest.
    this.flight = undefined
    this.fire('movestart', event)
    this.zoom = zoom
    this.center = { lng, lat }
    this.fire('move', event)
    this.fire('moveend', event)
  }
  /** A finger moves the map. */
  drag = (center: [number, number]) => this.jumpTo({ center }, { originalEvent: {} })
}

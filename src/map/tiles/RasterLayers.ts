import type { Map as Engine, RasterSourceSpecification, StyleSpecification } from 'maplibre-gl'
import { type MapSource, rasterSourceSignature } from '../../shared/mapSource'
import { limitStandIns, pauseTiles, renewStandIns } from '../engineInsides'
import { layerAbove, orderIn } from '../mapLayer'
import { tileUrlsOf } from '../tileUrls'
import { type Gap, GapWatch } from './GapWatch'
import { hasGaps, isBlurred, mostCoarser } from './gaps'
import { coarsest, keptAddress } from './keptTiles'

/** From the lowest to the topmost; missing ones are not shown. */
export interface ShownTiles {
  base?: MapSource
  roads?: MapSource
  history?: MapSource
}

/** `ground` holds coarse tiles of the base map, which show in its gaps until the finer ones are there. */
const layerOf = {
  ground: 'coarse-map-layer',
  base: 'main-map-layer',
  roads: 'road-network-layer',
  history: 'history-image',
}
type Kind = keyof typeof layerOf
const kinds = Object.keys(layerOf) as Kind[]

const withGround = ({ base, ...others }: ShownTiles): Partial<Record<Kind, MapSource>> => ({
  ...others,
  base,
  ground: base && { ...base, zoomMax: Math.min(coarsest, base.zoomMax) },
})

const sourceSpecification = (source: MapSource): RasterSourceSpecification => ({
  type: 'raster',
  tiles: tileUrlsOf(source).map(keptAddress),
  bounds: [-180, -85.051129, 180, 85.051129],
  minzoom: source.zoomMin,
  maxzoom: source.zoomMax,
  tileSize: source.tileSize,
})
const layerSpecification = (kind: Kind, id: string) =>
  ({
    id,
    type: 'raster',
    source: id,
    metadata: { order: orderIn(kind) },
    paint: {
      'raster-opacity': kind === 'ground' ? 0 : 1,
      'raster-opacity-transition': { duration: 0 },
      // While a tile fades in, the page behind it shows through, and the map has to be drawn again and again.
      'raster-fade-duration': 0,
    },
  }) as const

/** How clearly the ground shows where it is too coarse to be trusted. */
const faint = 0.5

/** Why the map is unknown in parts of the view: its server can't be reached or refuses, or the tiles are still coming. */
export type Lack = 'unreached' | Exclude<Gap, 'late'>

/** The tile layers of one map. Each has the same id as its source. */
export class RasterLayers {
  private readonly shown = new Map<Kind, { id: string; source: MapSource }>()
  private version = 0
  private groundOpacity = 0
  /** The base map that is hidden below an older picture. */
  private hidden?: string
  private lack?: Lack
  private readonly watch = new GapWatch()
  private engine?: Engine

  /** The style that the engine starts with, so that it asks for its first tiles at once. */
  startWith(tiles: ShownTiles): StyleSpecification {
    const wanted = withGround(tiles)
    for (const kind of kinds) {
      const source = wanted[kind]
      if (source) this.shown.set(kind, { id: this.nextId(kind), source })
    }
    const shown = [...this.shown]
    // The engine asks for their tiles in this order, and the ground is only for gaps.
    const inTurn = [...shown.filter(([kind]) => kind !== 'ground'), ...shown]
    return {
      version: 8,
      sources: Object.fromEntries(inTurn.map(([, { id, source }]) => [id, sourceSpecification(source)])),
      layers: shown.map(([kind, { id }]) => layerSpecification(kind, id)),
    }
  }

  show(engine: Engine, tiles: ShownTiles) {
    if (!this.engine) for (const { id } of this.shown.values()) this.limitStandIns(engine, id)
    this.engine = engine
    const wanted = withGround(tiles)
    for (const kind of kinds) this.replace(engine, kind, wanted[kind])
    if (!tiles.history) this.hide(undefined)
  }

  /** While there is one, only nearly as fine tiles may stand in for those that are not there. */
  setLack(lack: Lack | undefined) {
    const { engine } = this
    if (!engine || this.lack === lack) return
    this.lack = lack
    for (const { id } of this.shown.values()) renewStandIns(engine, id)
    this.showGround(engine)
    engine.triggerRepaint()
  }

  private limitStandIns = (engine: Engine, id: string) =>
    limitStandIns(engine, id, () => (this.lack ? mostCoarser : undefined))

  /** Whether every tile in view has come, or has failed to. */
  get loaded(): boolean {
    return [...this.shown].every(([kind, { id }]) => kind === 'ground' || this.engine?.isSourceLoaded(id))
  }

  /** Whether the view shows its own tiles, without gaps or far coarser ones. */
  get sharp(): boolean {
    const { engine } = this
    const base = this.shown.get('base')?.id
    if (!engine || !base || hasGaps(engine, base)) return false
    return [...this.shown].every(([kind, { id }]) => kind === 'ground' || !isBlurred(engine, id))
  }

  /** Called when all tiles have come or failed. What an older picture lacks stays empty: the map of today would pass for it. */
  hideBelowHistory() {
    const base = this.shown.get('base')?.id
    if (this.shown.has('history') && base) this.hide(base)
  }

  private hide(base: string | undefined) {
    if (this.hidden === base) return
    if (this.hidden && this.engine?.getLayer(this.hidden)) {
      this.engine.setPaintProperty(this.hidden, 'raster-opacity', 1)
    }
    this.hidden = base
    if (base) this.engine?.setPaintProperty(base, 'raster-opacity', 0)
  }

  /** Called for every frame. Gives what is so in parts of the view. */
  lookForGaps(): Gap | undefined {
    const { engine, shown, watch } = this
    const ground = shown.get('ground')?.id
    const top = (shown.get('history') ?? shown.get('base'))?.id
    if (!engine || !ground || !top) return undefined
    watch.look(engine, top, ground)
    this.showGround(engine)
    return watch.gap
  }

  /** Drawing it takes time, so it is shown only when finer tiles are late. */
  private showGround(engine: Engine) {
    const ground = this.shown.get('ground')?.id
    const isWanted = this.watch.gap && !this.hidden && (!this.lack || this.lack === 'coming')
    const opacity = isWanted ? (this.lack ? faint : 1) : 0
    if (!ground || this.groundOpacity === opacity) return
    this.groundOpacity = opacity
    engine.setPaintProperty(ground, 'raster-opacity', opacity)
  }

  /** Asks again for tiles that did not come. */
  reload() {
    for (const { id } of this.shown.values()) this.engine?.refreshTiles(id)
  }

  private nextId = (kind: Kind) => `${layerOf[kind]}-${++this.version}`

  private replace(engine: Engine, kind: Kind, source: MapSource | undefined) {
    const present = this.shown.get(kind)
    if (present && source && rasterSourceSignature(present.source) === rasterSourceSignature(source)) return
    this.shown.delete(kind)
    if (source) {
      const id = this.nextId(kind)
      engine.addSource(id, sourceSpecification(source))
      this.limitStandIns(engine, id)
      engine.addLayer(layerSpecification(kind, id), layerAbove(orderIn(kind), engine))
      if (kind === 'ground') this.groundOpacity = 0
      this.shown.set(kind, { id, source })
    }
    if (!present) return
    const remove = () => {
      if (!engine.getLayer(present.id)) return
      engine.removeLayer(present.id)
      engine.removeSource(present.id)
    }
    // Old tiles stay until the new ones have covered them or failed, unless those lie elsewhere on the ground.
    if (source?.coordinateType !== present.source.coordinateType) return remove()
    pauseTiles(engine, present.id)
    engine.once('idle', remove)
  }
}

import type { Map as Engine, RasterSourceSpecification, StyleSpecification } from 'maplibre-gl'
import { layerAbove, orderIn } from './mapLayer'
import { expandTileUrls, type MapSource, rasterSourceSignature } from './mapSource'

/** From the lowest to the topmost; missing ones are not shown. */
export interface ShownTiles {
  base?: MapSource
  roads?: MapSource
  history?: MapSource
}

const layerOf = { base: 'main-map-layer', roads: 'road-network-layer', history: 'history-image' }
const kinds = ['base', 'roads', 'history'] as const

const sourceSpecification = (source: MapSource): RasterSourceSpecification => ({
  type: 'raster',
  tiles: expandTileUrls(source),
  bounds: [-180, -85.051129, 180, 85.051129],
  minzoom: source.zoomMin,
  maxzoom: source.zoomMax,
  tileSize: source.tileSize,
})
const layerSpecification = (kind: keyof ShownTiles, id: string) =>
  ({ id, type: 'raster', source: id, metadata: { order: orderIn(kind) } }) as const

/** The tile layers of one map. Each has the same id as its source. */
export class RasterLayers {
  private readonly shown = new Map<keyof ShownTiles, { id: string; source: MapSource }>()
  private version = 0
  private engine?: Engine

  /** The style that the engine starts with, so that it asks for its first tiles at once. */
  startWith(tiles: ShownTiles): StyleSpecification {
    for (const kind of kinds) {
      const source = tiles[kind]
      if (source) this.shown.set(kind, { id: this.nextId(kind), source })
    }
    const shown = [...this.shown]
    return {
      version: 8,
      sources: Object.fromEntries(shown.map(([, { id, source }]) => [id, sourceSpecification(source)])),
      layers: shown.map(([kind, { id }]) => layerSpecification(kind, id)),
    }
  }

  show(engine: Engine, tiles: ShownTiles) {
    this.engine = engine
    for (const kind of kinds) this.replace(engine, kind, tiles[kind])
  }

  /** Whether every tile in view has come, or has failed to. */
  get loaded(): boolean {
    return [...this.shown.values()].every(({ id }) => this.engine?.isSourceLoaded(id))
  }

  private nextId = (kind: keyof ShownTiles) => `${layerOf[kind]}-${++this.version}`

  private replace(engine: Engine, kind: keyof ShownTiles, source: MapSource | undefined) {
    const present = this.shown.get(kind)
    if (present && source && rasterSourceSignature(present.source) === rasterSourceSignature(source)) return
    this.shown.delete(kind)
    if (source) {
      const id = this.nextId(kind)
      engine.addSource(id, sourceSpecification(source))
      engine.addLayer(layerSpecification(kind, id), layerAbove(orderIn(kind), engine))
      this.shown.set(kind, { id, source })
    }
    if (!present) return
    const remove = () => {
      if (!engine.getLayer(present.id)) return
      engine.removeLayer(present.id)
      engine.removeSource(present.id)
    }
    // Old tiles stay until the new ones have covered them, unless those lie elsewhere on the ground.
    if (source?.coordinateType === present.source.coordinateType) engine.once('idle', remove)
    else remove()
  }
}

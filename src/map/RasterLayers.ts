import type { Map as Engine } from 'maplibre-gl'
import { layerAbove, type RasterLayerId } from './layerCatalogue'
import { expandTileUrls, type MapSource, rasterSourceSignature } from './mapSource'

const wholeWorld = [-180, -85.051129, 180, 85.051129] as [number, number, number, number]

interface ShownTiles {
  /** The layer and its source have the same id. */
  id: string
  source: MapSource
}

/** The tile layers of one map. */
export class RasterLayers {
  private readonly shown = new Map<RasterLayerId, ShownTiles>()
  private version = 0

  constructor(private readonly engine: Engine) {}

  show(layer: RasterLayerId, source: MapSource | undefined) {
    const present = this.shown.get(layer)
    if (present && source && rasterSourceSignature(present.source) === rasterSourceSignature(source)) return
    if (source) this.add(layer, source)
    else this.shown.delete(layer)
    if (present) this.retire(present, source)
  }

  /** Whether every tile in view has come, or has failed to. */
  get loaded(): boolean {
    return [...this.shown.values()].every(({ id }) => this.engine.isSourceLoaded(id))
  }

  private add(layer: RasterLayerId, source: MapSource) {
    const id = `${layer}-${++this.version}`
    this.engine.addSource(id, {
      type: 'raster',
      tiles: expandTileUrls(source),
      bounds: wholeWorld,
      minzoom: source.zoomMin,
      maxzoom: source.zoomMax,
      tileSize: source.tileSize,
    })
    this.engine.addLayer({ id, type: 'raster', source: id }, layerAbove(id, this.engine.getLayersOrder()))
    this.shown.set(layer, { id, source })
  }

  /** Old tiles stay until the new ones have covered them, unless those lie elsewhere on the ground. */
  private retire({ id, source }: ShownTiles, next: MapSource | undefined) {
    const remove = () => {
      if (!this.engine.getLayer(id)) return
      this.engine.removeLayer(id)
      this.engine.removeSource(id)
    }
    if (next?.coordinateType === source.coordinateType) this.engine.once('idle', remove)
    else remove()
  }
}

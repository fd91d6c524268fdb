import type { Box, Position } from '../common/coordinates'
import { makeModel } from '../common/model'
import type { OverlayLayerId } from './layerCatalogue'

/** What the camera shows where it came to rest. */
export interface MapRegion {
  box: Box
  zoom: number
}

/** Something drawn under the finger. */
export interface MapHit {
  layer: OverlayLayerId
  /** The drawn properties; they hold the id by which the overlay finds its own record. */
  properties: Record<string, unknown>
  /** Where the finger was. */
  position: Position
}

/**
 * One thing that lies on the map: the waters, the fishing places, the user's own markers. It declares its
 * data once with `map.draw(…)`, reading its own observable state and the selection there; whatever changes is
 * drawn again.
 */
export interface MapOverlay {
  /** The layers that it wants shown now; the catalogue orders them. May be an observable getter. */
  readonly layers: readonly OverlayLayerId[]
  /**
   * Loads what lies in the region where the camera came to rest. The signal is aborted when another region is
   * asked for. A rejection leaves what is there, and the region is asked for again a little later.
   */
  refresh?(region: MapRegion, signal: AbortSignal): Promise<void>
  /**
   * What the data depend on besides the region, such as the login and the user's switches, as an observable
   * getter: another value refreshes at once.
   */
  readonly basis?: string
  /** True: taken. Otherwise the next thing below the finger is asked. */
  tapped?(hit: MapHit): boolean
  /** The address of a picture that its layers name: SVG or PNG, drawn at its own size when first needed. */
  picture?(name: string): string | undefined
}

/** The one object that stands out on the map. */
export class MapSelection {
  private chosen?: { kind: string; id: string }

  constructor() {
    makeModel(this)
  }

  select(kind: string, id: string) {
    this.chosen = { kind, id }
  }

  clear() {
    this.chosen = undefined
  }

  includes(kind: string, id: string): boolean {
    return this.chosen?.kind === kind && this.chosen.id === id
  }
}

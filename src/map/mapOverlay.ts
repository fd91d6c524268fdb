import { makeModel } from '../base/model'
import type { PageLife } from '../common/PageLife'
import type { MapSource } from '../shared/mapSource'
import type { MapRenderer } from './MapRenderer'
import type { MapLayer } from './mapLayer'
import type { MapHit, MapRegion, MapTap } from './mapReports'

/**
 * One thing that lies on the map: the waters, the fishing places, the user's own markers. It declares its
 * data once with `map.draw(…)`, reading its own observable state and the selection there; whatever changes is
 * drawn again.
 */
export interface MapOverlay {
  /** The layers that it wants shown now; their groups order them. May be an observable getter. */
  readonly layers: readonly MapLayer[]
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
  /** Gives true when the tap was meant for it; otherwise the next thing below the finger is asked. */
  tapped?(hit: MapHit): boolean
  /** Whether a tap there is first meant for what lies below. */
  givesWay?(hit: MapHit): boolean
  /** The server can't be asked, and the phone doesn't know all that lies in view. */
  readonly lacksPlaces?: boolean
  /** The address of a picture that its layers name: SVG or PNG, drawn at its own size when first needed. */
  picture?(name: string): string | undefined
  /** An older picture of the ground, which then covers the base map. */
  readonly tiles?: MapSource
  /** The middle of the map lies at a water, where somebody may have caught something. */
  readonly atWater?: boolean
  /** What it is doing with the whole map, as an observable getter; missing while the user only looks around. */
  readonly work?: MapWork
}

/** Takes the map over until it is done: its taps, its buttons, the back key. */
export interface MapWork {
  mode: 'browsing' | 'measuring' | 'recording' | 'history'
  /** Every tap, at once, wherever it falls. */
  tapped?(tap: MapTap): void
  /** The user wants to go back to looking around. Without it the back key does what it does elsewhere. */
  leave?(): void
  /** The user wants to see where he is, which is otherwise measured anew. */
  locate?(): void
  /** The user wants to see something elsewhere, for a while. */
  lookAway?(): void
}

/** Which work has taken the map over. It follows from `work`, so nobody has to set it back. */
export type MapMode = MapWork['mode']

/** What the home map gives its overlays to work with. */
export interface HomeMap {
  life: PageLife
  map: MapRenderer
  selection: MapSelection
  readonly mode: MapMode
  /** What has taken the map over; missing while the user looks around. */
  readonly work?: MapWork
  /** Does what a long press at the middle of the map does. */
  pressMiddle(): void
  /** Another overlay, by its class. */
  overlay<O extends MapOverlay>(kind: new (home: HomeMap) => O): O
}

/** The one object on the map that is chosen. */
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
    return this.idOf(kind) === id
  }

  /** The chosen one, when it is of this kind. */
  idOf(kind: string): string | undefined {
    return this.chosen?.kind === kind ? this.chosen.id : undefined
  }
}

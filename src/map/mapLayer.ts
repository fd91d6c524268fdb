import type { Map as Engine } from 'maplibre-gl'
import type { LayerStyle } from './styleParts'

/** What can lie on a map, from the lowest to the topmost. */
const groups = [
  'ground',
  'base',
  'roads',
  'history',
  'waters',
  'banZones',
  /** Saved ones; all signs lie above their lines and areas. */
  'measurements',
  'waterSigns',
  'banSigns',
  'points',
  /** They make room for the user's markers, and public places for them. */
  'measurementNames',
  'objects',
  /** Where the user is, no marker hides. */
  'location',
  /** The one that the user has opened, which is there whatever else is not. */
  'chosenObject',
  'drawing',
  'recording',
  /** What a page puts on its own small map. */
  'page',
] as const
export type LayerGroup = (typeof groups)[number]

interface DeclaredLayer extends LayerStyle {
  /** The name under which `map.draw(…)` gives its data. */
  source: string
  /** Shown from the first zoom level up to, but not at, the second. */
  zoom?: readonly [from: number, below: number]
}

export interface MapLayer extends DeclaredLayer {
  id: string
  group: LayerGroup
  /** A layer takes its place by this, whenever it is added. */
  order: number
}

export const orderIn = (group: LayerGroup, index = 0) => groups.indexOf(group) * 1000 + index

/** The layers of one feature, by their names, from the lowest to the topmost; they share a group. */
export const mapLayers = (group: LayerGroup, layers: Record<string, DeclaredLayer>): MapLayer[] =>
  Object.entries(layers).map(([id, layer], index) => ({ ...layer, id, group, order: orderIn(group, index) }))

/** Which of the engine's layers one of this order goes beneath; missing for the top. */
export function layerAbove(order: number, engine: Engine): string | undefined {
  const orderOf = (id: string) => (engine.getLayer(id)!.metadata as { order: number }).order
  return engine.getLayersOrder().find(id => orderOf(id) > order)
}

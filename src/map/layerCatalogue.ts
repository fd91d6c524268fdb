type LayerType = 'raster' | 'fill' | 'line' | 'symbol' | 'circle'

export interface LayerDefinition {
  type: LayerType
  /** Missing where the layer comes with tiles of its own. */
  source?: string
  /** Shown from the first zoom level up to, but not at, the second. */
  zoom?: readonly [from: number, below: number]
}

/** Below the smallest zoom level of any base map. */
const FAR = 0
const farMarkers = { type: 'symbol', zoom: [FAR, 7] } as const
const smallMarkers = { type: 'symbol', zoom: [7, 11] } as const
const nearMarkers = { type: 'symbol', zoom: [11, 22] } as const
const ofAreas = { source: 'water-area-markers-source' } as const
const ofLines = { source: 'water-line-markers-source' } as const

/**
 * Every layer that can lie on a map, from the lowest to the topmost. A layer takes this place whenever it is
 * added.
 */
const groups = {
  base: {
    'main-map-layer': { type: 'raster' },
    'road-network-layer': { type: 'raster' },
  },
  history: {
    'history-image': { type: 'raster' },
  },
  water: {
    'water-lines-fill-layer': { type: 'fill', source: 'water-lines-source' },
    'water-lines-layer': { type: 'line', source: 'water-lines-source' },
    'water-areas-layer': { type: 'fill', source: 'water-areas-source' },
    'water-areas-line-layer': { type: 'line', source: 'water-areas-source' },
    'water-area-markers-small': { ...smallMarkers, ...ofAreas },
    'water-line-markers-small': { ...smallMarkers, ...ofLines },
    'water-area-markers-far': { ...farMarkers, ...ofAreas },
    'water-line-markers-far': { ...farMarkers, ...ofLines },
    'water-area-check-marker-far': { ...farMarkers, ...ofAreas },
    'water-line-check-marker-far': { ...farMarkers, ...ofLines },
    'water-area-catch-marker-far': { ...farMarkers, ...ofAreas },
    'water-line-catch-marker-far': { ...farMarkers, ...ofLines },
    'water-area-catch-count-far': { ...farMarkers, ...ofAreas },
    'water-line-catch-count-far': { ...farMarkers, ...ofLines },
    'water-area-markers-layer': { ...nearMarkers, ...ofAreas },
    'water-line-markers-layer': { ...nearMarkers, ...ofLines },
    'water-area-check-marker': { ...nearMarkers, ...ofAreas },
    'water-line-check-marker': { ...nearMarkers, ...ofLines },
    'water-area-catch-marker': { ...nearMarkers, ...ofAreas },
    'water-line-catch-marker': { ...nearMarkers, ...ofLines },
    'water-area-catch-count': { ...nearMarkers, ...ofAreas },
    'water-line-catch-count': { ...nearMarkers, ...ofLines },
  },
  compliance: {
    'ban-zone-fill': { type: 'fill', source: 'ban-zone-source', zoom: [6, 22] },
    'ban-zone-border': { type: 'line', source: 'ban-zone-source', zoom: [6, 22] },
    'ban-zone-label': { type: 'symbol', source: 'ban-zone-source', zoom: [10, 22] },
  },
  points: {
    'points-small': { ...smallMarkers, source: 'points-source' },
    'points-img': { type: 'symbol', source: 'points-source', zoom: [11, 20] },
    'fish-count': { type: 'symbol', source: 'points-source', zoom: [12, 20] },
  },
  user: {
    'location-accuracy-circle': { type: 'circle', source: 'location-source' },
    'location-marker': { type: 'symbol', source: 'location-source' },
    'user-objects-fill-layer': { type: 'fill', source: 'user-objects-source' },
    'user-objects-line-layer': { type: 'line', source: 'user-objects-source' },
    'user-objects-point-small-layer': { ...smallMarkers, source: 'user-objects-source' },
    'user-objects-point-layer': { ...nearMarkers, source: 'user-objects-source' },
    'measure-record-fill-layer': { type: 'fill', source: 'measure-records-source' },
    'measure-record-line-layer': { type: 'line', source: 'measure-records-source' },
    'measure-record-label-layer': { type: 'symbol', source: 'measure-records-source' },
    'measure-fill-layer': { type: 'fill', source: 'measure-source' },
    'measure-line-layer': { type: 'line', source: 'measure-source' },
    'measure-preview-line-layer': { type: 'line', source: 'measure-source' },
    'measure-point-layer': { type: 'circle', source: 'measure-source' },
    'temp-marker-layer': { type: 'circle', source: 'temp-marker' },
  },
  recording: {
    'track-live-static-line-layer': { type: 'line', source: 'track-live-static-source' },
    'track-live-dynamic-line-layer': { type: 'line', source: 'track-live-dynamic-source' },
    'track-live-point-layer': { type: 'circle', source: 'track-live-dynamic-source' },
  },
  /** What a page puts on its own small map. */
  page: {
    'polygon-fill-layer': { type: 'fill', source: 'polygons-source' },
    'polygon-line-layer': { type: 'line', source: 'polygons-source' },
    'markers-layer': { type: 'symbol', source: 'markers-source' },
  },
} as const satisfies Record<string, Record<string, LayerDefinition>>

type Groups = typeof groups
type IdsOf<G> = G extends unknown ? keyof G : never
type Definitions = { [G in keyof Groups]: Groups[G][keyof Groups[G]] }[keyof Groups]

export type LayerGroup = keyof Groups
export type LayerId = IdsOf<Groups[LayerGroup]>
/** These bring tiles of their own. */
export type RasterLayerId = 'main-map-layer' | 'road-network-layer' | 'history-image'
export type OverlayLayerId = Exclude<LayerId, RasterLayerId>
export type SourceId = Extract<Definitions, { source: string }>['source']

const definitions = new Map(
  Object.values(groups).flatMap(group => Object.entries(group) as [LayerId, LayerDefinition][]),
)

/** From the lowest to the topmost. */
export const layerOrder: readonly LayerId[] = [...definitions.keys()]

export const layerDefinition = (id: LayerId): LayerDefinition => definitions.get(id)!

export const layersOfGroup = (group: LayerGroup) => Object.keys(groups[group]) as LayerId[]

/** Not a layer of tiles. */
export const isOverlay = (id: LayerId): id is OverlayLayerId => layerDefinition(id).type !== 'raster'

export const topDown = <L extends LayerId>(layers: readonly L[]): L[] =>
  layers.toSorted((a, b) => layerOrder.indexOf(b) - layerOrder.indexOf(a))

/** Copies of a layer, such as the next base map beside the present one, carry a number after their name. */
const rank = (id: string) => layerOrder.indexOf(id.replace(/-\d+$/, '') as LayerId)

/** Which of the present layers, given from the lowest up, the new one goes beneath; missing for the top. */
export function layerAbove(id: string, present: readonly string[]): string | undefined {
  return present.find(each => rank(each) > rank(id))
}

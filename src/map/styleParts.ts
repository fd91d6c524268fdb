import type { ExpressionSpecification } from 'maplibre-gl'

type Value = ExpressionSpecification | string | number | boolean | readonly (string | number)[]
export interface LayerStyle {
  type: 'fill' | 'line' | 'symbol' | 'circle'
  layout?: Record<string, Value>
  paint?: Record<string, Value>
  filter?: ExpressionSpecification
}

/** Zoom levels: a sign for each on a map of a large region, then dots, and signs with names near by. */
export const zoomRanges = { far: [0, 7], small: [7, 11], near: [11, 22] } as const

export const get = (name: string): ExpressionSpecification => ['get', name]

export const getOr = (name: string, otherwise: Value) =>
  ['coalesce', get(name), otherwise] as ExpressionSpecification

export const ifElse = (condition: ExpressionSpecification, then: Value, otherwise: Value) =>
  ['case', condition, then, otherwise] as ExpressionSpecification

/** Pairs of a property's value and the result, and last the result for all others. */
export const byValue = (name: string, ...results: Value[]) =>
  ['match', get(name), ...results] as ExpressionSpecification

export const byZoom = (...stops: Value[]) =>
  ['interpolate', ['linear'], ['zoom'], ...stops] as ExpressionSpecification

export const em = (x: number, y: number): ExpressionSpecification => ['literal', [x, y]]

export const is = (name: string, value: string | number | boolean): ExpressionSpecification => [
  '==',
  get(name),
  value,
]

const ofType = (type: string): ExpressionSpecification => [
  'in',
  ['geometry-type'],
  ['literal', [type, `Multi${type}`]],
]
export const isPoint = ofType('Point')
export const isLine = ofType('LineString')
export const isArea = ofType('Polygon')

export const round = { 'line-join': 'round', 'line-cap': 'round' }

/** A name under its picture, left out where there is no room; legible at arm's length in the sun. */
export const nameBelow = {
  'text-size': 12,
  'text-anchor': 'top',
  'text-max-width': 8,
  'text-allow-overlap': false,
  'text-optional': true,
}

/** Pictures that would overlap are left out, the less important first; a dot is shown instead of each. */
export const givesWay = { 'icon-allow-overlap': false, 'icon-padding': 0 }
export const stays = { 'icon-allow-overlap': true, 'icon-ignore-placement': true }

/** At zoom levels with pictures, a dot is left out where a picture or a name would cover part of it. Dots may overlap. */
export const dotBesidePictures = {
  ...givesWay,
  'icon-allow-overlap': ['step', ['zoom'], true, zoomRanges.near[0], false] as ExpressionSpecification,
  'icon-ignore-placement': true,
}

/** Dots grow with the map: on one of a whole province they would lie in heaps. */
export const dotSize = (full: number | ExpressionSpecification) =>
  byZoom(7, ['*', 0.6, full] as ExpressionSpecification, 10, full)

/** Below the middle of a picture of 30 pixels. */
export const underPicture = em(0, 1.45)

export const writing = (color: string, haloWidth = 1.4) => ({
  'text-color': color,
  'text-halo-color': '#FFFFFF',
  'text-halo-width': haloWidth,
  'text-halo-blur': 0.3,
})

/** The name of a sign into which is drawn how much was caught there; a number of its own would stay where the sign gives way. */
export const counted = (sign: Value, field: string) =>
  ifElse(
    ['>', getOr(field, 0), 0],
    ['concat', sign, ' ', ['to-string', get(field)]] as ExpressionSpecification,
    sign,
  )

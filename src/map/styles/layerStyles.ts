/*
 * Joins the styles of all overlay layers into one table and builds from it the layers that
 * MapLibre takes. Type, source and zoom range come from the layer catalogue, looks and filter from
 * the table, both found by the same id. The size of names goes through `textSize` here too, so a
 * size asked for alone agrees with the one in the whole layer.
 */
import type { ExpressionSpecification, LayerSpecification } from 'maplibre-gl'
import { layerDefinition, type OverlayLayerId } from '../layerCatalogue'
import { objectStyles } from './objectStyles'
import { em, get, is, isArea, type LayerStyle, orElse, when, writing } from './parts'
import { placeStyles } from './placeStyles'
import { waterStyles } from './waterStyles'

/**
 * A picture anchored at its bottom stands above its place, so the name can begin 0.2 em below
 * that. One anchored otherwise may reach below the place, so its name begins 1.2 em down, or 14.4
 * pixels at size 12.
 */
const pageStyles = {
  'polygon-fill-layer': {
    paint: { 'fill-color': '#2D75E3', 'fill-opacity': orElse('fillOpacity', 0) },
    filter: isArea,
  },
  'polygon-line-layer': { paint: { 'line-color': '#2D75E3', 'line-width': 2 } },
  'markers-layer': {
    layout: {
      'icon-image': get('icon'),
      'icon-size': orElse('iconSize', 1),
      'icon-anchor': orElse('iconAnchor', 'center'),
      'icon-allow-overlap': true,
      'text-field': orElse('title', ''),
      'text-size': 12,
      'text-anchor': 'top',
      'text-offset': when(is('iconAnchor', 'bottom'), em(0, 0.2), em(0, 1.2)),
      'text-allow-overlap': false,
      'text-optional': true,
    },
    paint: writing('#333333', 1.5),
  },
} satisfies Record<string, LayerStyle>

const styles: Record<OverlayLayerId, LayerStyle> = {
  ...waterStyles,
  ...placeStyles,
  ...objectStyles,
  ...pageStyles,
}

/** No glyphs are loaded: the phone's own fonts write every name. */
const font = ['Alimama ShuHeiTi Bold', 'sans-serif']

/** The size of a layer's names for a user who wants letters so many times larger; missing without names. */
export function textSize(id: OverlayLayerId, scale: number): number | ExpressionSpecification | undefined {
  const { layout, fixedText } = styles[id]
  const size = layout?.['text-size'] as number | ExpressionSpecification | undefined
  if (size === undefined || fixedText) return size
  // A size of 12 at scale 1.5 becomes 18. An expression has no value yet, so the factor is wrapped
  // around it. It must not depend on the zoom, which MapLibre accepts only in an outermost `step`
  // or `interpolate`.
  return typeof size === 'number' ? size * scale : ['*', size, scale]
}

export function layerSpecification(id: OverlayLayerId, textScale: number): LayerSpecification {
  const { type, source, zoom } = layerDefinition(id)
  const { layout, paint = {}, filter } = styles[id]
  // Filter and zoom range are left out where missing. A layer is hidden from `maxzoom` on, so a
  // range that ends at 11 and one that begins there never show together.
  return {
    id,
    type,
    source,
    paint,
    ...(filter && { filter }),
    ...(zoom && { minzoom: zoom[0], maxzoom: zoom[1] }),
    layout: {
      ...layout,
      ...(layout?.['text-field'] !== undefined && {
        'text-font': font,
        'text-size': textSize(id, textScale),
      }),
    },
  } as LayerSpecification
}

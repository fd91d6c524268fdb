import type { ExpressionSpecification, LayerSpecification } from 'maplibre-gl'
import type { MapLayer } from './mapLayer'

/** No glyphs are loaded: the phone's own fonts write every name. */
const font = ['Alimama ShuHeiTi Bold', 'sans-serif']

/** The size of a layer's names for a user who wants letters so many times larger; missing without names. */
export function textSize({ layout }: MapLayer, scale: number) {
  const size = layout?.['text-size'] as number | ExpressionSpecification | undefined
  if (size === undefined) return size
  return typeof size === 'number' ? size * scale : (['*', size, scale] as ExpressionSpecification)
}

/** A layer in the engine's words. */
export function layerSpecification(layer: MapLayer, textScale: number): LayerSpecification {
  const { id, type, source, zoom, order, layout, paint = {}, filter } = layer
  return {
    id,
    type,
    source,
    paint,
    metadata: { order },
    ...(filter && { filter }),
    ...(zoom && { minzoom: zoom[0], maxzoom: zoom[1] }),
    layout: {
      ...layout,
      ...(layout?.['text-field'] !== undefined && {
        'text-font': font,
        'text-size': textSize(layer, textScale),
      }),
    },
  } as LayerSpecification
}

/*
 * Defines the map layers for measurements: one set for the saved ones, another for the one being
 * drawn, each set with its own source. Colours, widths and switches are read from feature
 * properties that savedFeatures and runningFeatures write, so a property renamed there must be
 * renamed here too. The values given beside them stand in where a feature lacks the property.
 */
import type { ExpressionSpecification } from 'maplibre-gl'
import { mapLayers } from '../../map/mapLayer'
import { getOr, ifElse, is, isArea, isLine, isPoint, round, writing } from '../../map/styleParts'

/**
 * Shared by both cases of the dashed preview line: without a stored width it is 2.2, and 2.7 when
 * snapped.
 */
const previewWidth = getOr('stroke_width', 2.2)
/**
 * Changes only the opacity here, such as 0.95 or 0.72 for a line; it does not reorder layers.
 */
const aboveBase = is('show_above_base', true)
/**
 * runningFeatures sets this on the preview line when the next point would close the area.
 */
const snapped = is('snap_active', true)
const saved = { source: 'measure-records-source' }
const running = { source: 'measure-source' }

/**
 * A measurement under 12 pixels arrives as a single point with dot set, so the circle layer draws
 * it alone. A larger one brings its edge as a line, and an area also a polygon. The point that
 * carries its name has no dot property, which keeps a circle from appearing under the name.
 */
const savedShapes = mapLayers('measurements', {
  'measure-record-fill-layer': {
    type: 'fill',
    ...saved,
    paint: { 'fill-color': getOr('fill_color', '#FF8A00'), 'fill-opacity': ifElse(aboveBase, 0.18, 0.1) },
    filter: isArea,
  },
  'measure-record-line-layer': {
    type: 'line',
    ...saved,
    layout: { ...round, 'line-sort-key': getOr('z_index', 0) },
    paint: {
      'line-color': getOr('stroke_color', '#FF8A00'),
      'line-width': getOr('stroke_width', 2.2),
      'line-opacity': ifElse(aboveBase, 0.95, 0.72),
    },
    filter: isLine,
  },
  'measure-record-dot-layer': {
    type: 'circle',
    ...saved,
    paint: {
      'circle-radius': 4.5,
      'circle-color': getOr('stroke_color', '#FF8A00'),
      'circle-stroke-width': 1.5,
      'circle-stroke-color': '#FFFFFF',
    },
    filter: is('dot', true),
  },
})

/** Where a name may stand, the best place first: below, above, beside or far below whatever is there. */
const around = ['top', [0, 1], 'bottom', [0, -1], 'left', [1.5, 0], 'right', [-1.5, 0], 'top', [0, 2.5]]
/**
 * Without 'literal', MapLibre would take the array for an expression and its first anchor for an
 * operator. The arguments alternate between anchor and offset in ems: 'top' with [0, 1] puts the
 * text's top edge one em below the point.
 */
const places = (...anchors: unknown[]) => ['literal', anchors] as ExpressionSpecification

/**
 * A name beside a dot is never offered the centre, where it would cover the dot; other names try
 * the centre first.
 */
const savedNames = mapLayers('measurementNames', {
  'measure-record-label-layer': {
    type: 'symbol',
    ...saved,
    layout: {
      'text-field': getOr('label_text', ''),
      'text-size': 12,
      'text-max-width': 12,
      'text-variable-anchor-offset': ifElse(
        is('dot', true),
        places(...around),
        places('center', [0, 0], ...around),
      ),
      // Where two names meet, that of the upper measurement stays.
      'symbol-sort-key': ['-', 0, getOr('z_index', 0)],
    },
    paint: writing('#2E3340'),
  },
})

export const savedLayers = [...savedShapes, ...savedNames]

/** Of the measurement that is being made. */
export const runningLayers = mapLayers('drawing', {
  'measure-fill-layer': {
    type: 'fill',
    ...running,
    paint: { 'fill-color': getOr('fill_color', '#2D8FF3'), 'fill-opacity': 0.18 },
    filter: isArea,
  },
  'measure-line-layer': {
    type: 'line',
    ...running,
    layout: round,
    paint: {
      'line-color': getOr('stroke_color', '#2D8FF3'),
      'line-width': getOr('stroke_width', 2.5),
      'line-opacity': 0.95,
    },
    filter: ['all', isLine, is('kind', 'line')],
  },
  'measure-preview-line-layer': {
    type: 'line',
    ...running,
    paint: {
      'line-color': ifElse(snapped, '#32B67A', getOr('stroke_color', '#2D8FF3')),
      'line-width': ifElse(snapped, ['+', previewWidth, 0.5], previewWidth),
      'line-opacity': 0.9,
      'line-dasharray': [2, 2],
    },
    filter: ['all', isLine, is('kind', 'preview-line')],
  },
  'measure-point-layer': {
    type: 'circle',
    ...running,
    paint: {
      'circle-radius': 4.5,
      'circle-color': getOr('stroke_color', '#2D8FF3'),
      'circle-stroke-width': 2,
      'circle-stroke-color': '#FFFFFF',
      'circle-stroke-opacity': 0.95,
    },
    filter: isPoint,
  },
})

/*
 * Styles for what the user draws or records: kept markers and areas, saved measurements, the
 * measurement being made and the track being recorded. They are plain data; many values are
 * expressions that read a feature's own properties, with a fallback where one is missing. Filters
 * by geometry and by `kind` decide which features a layer draws. `layerStyles` merges the result
 * with the other groups.
 */
import {
  byValue,
  get,
  is,
  isArea,
  isLine,
  isPoint,
  type LayerStyle,
  orElse,
  round,
  when,
  writing,
} from './parts'

/**
 * Shared by both cases of the preview line, so that snapping widens it by 0.5 whatever its own
 * width is: 2.2 becomes 2.7.
 */
const previewWidth = orElse('stroke_width', 2.2)
/**
 * The anchor names the side of the text that touches the place, so it is the opposite of where the
 * label lies: a label on `top` is anchored at its `bottom`. Any other position, or none, puts the
 * label below. A feature's own `labelAnchor` goes before this.
 */
const fittingAnchor = byValue('labelPosition', 'top', 'bottom', 'left', 'right', 'right', 'left', 'top')

/** Markers, measurements and areas that the user keeps. */
const userObjects = {
  'user-objects-fill-layer': {
    paint: { 'fill-color': orElse('fillColor', '#3E8BFF'), 'fill-opacity': 0.14 },
    filter: isArea,
  },
  'user-objects-line-layer': {
    layout: round,
    paint: {
      'line-color': orElse('strokeColor', '#3E8BFF'),
      'line-width': orElse('strokeWidth', 2.5),
      'line-opacity': 0.92,
    },
    filter: isLine,
  },
  'user-objects-point-small-layer': {
    layout: {
      'icon-image': get('displayIconSmall'),
      'icon-size': ['*', 0.85, orElse('markerScale', 1)],
      'icon-allow-overlap': true,
      'icon-anchor': 'bottom',
    },
    filter: isPoint,
  },
  'user-objects-point-layer': {
    layout: {
      'icon-image': get('displayIcon'),
      'icon-size': ['*', when(is('active', true), 1.35, 1.2), orElse('markerScale', 1)],
      'icon-allow-overlap': true,
      'icon-anchor': 'bottom',
      'text-field': orElse('title', ''),
      'text-size': orElse('labelFontSize', 9),
      'text-anchor': orElse('labelAnchor', fittingAnchor),
      'text-offset': orElse('labelOffset', ['literal', [0, 0.1]]),
      'text-max-width': 10,
      'text-allow-overlap': false,
      'text-optional': true,
    },
    paint: writing('#2E3340'),
    filter: isPoint,
  },
} satisfies Record<string, LayerStyle>

const aboveBase = is('show_above_base', true)
/**
 * A higher `z_index` lies on top, for lines and labels alike. For labels this depends on
 * `text-allow-overlap`: if they could not overlap, the lower key would be placed first and push
 * out the others. The label's `text-color` must stay after the spread of `writing`, or the fixed
 * orange would replace the measurement's own colour.
 */
const savedMeasurements = {
  'measure-record-fill-layer': {
    paint: { 'fill-color': orElse('fill_color', '#FF8A00'), 'fill-opacity': when(aboveBase, 0.18, 0.1) },
    filter: isArea,
  },
  'measure-record-line-layer': {
    layout: { ...round, 'line-sort-key': orElse('z_index', 0) },
    paint: {
      'line-color': orElse('stroke_color', '#FF8A00'),
      'line-width': orElse('stroke_width', 2.2),
      'line-opacity': when(aboveBase, 0.95, 0.72),
    },
    filter: isLine,
  },
  'measure-record-label-layer': {
    layout: {
      'text-field': orElse('label_text', ''),
      'text-size': 12,
      'text-anchor': 'center',
      'text-optional': true,
      'text-allow-overlap': true,
      'text-ignore-placement': true,
      'symbol-sort-key': orElse('z_index', 0),
    },
    paint: {
      ...writing('#FF8A00', 1.2, 0),
      'text-color': orElse('stroke_color', '#FF8A00'),
      'text-opacity': 0.95,
    },
  },
} satisfies Record<string, LayerStyle>

/**
 * While the end of the preview line is snapped, the line turns green and wider, and the
 * measurement's own `stroke_color` is ignored.
 */
const snapped = is('snap_active', true)
/**
 * Finished and preview lines are told apart by `kind` alone, so a line with neither value is drawn
 * by neither layer. Dashes are measured in line widths: `[2, 2]` at width 2.2 gives dashes and
 * gaps of 4.4 pixels, and 5.4 when snapped.
 */
const measuring = {
  'measure-fill-layer': {
    paint: { 'fill-color': orElse('fill_color', '#2D8FF3'), 'fill-opacity': 0.18 },
    filter: isArea,
  },
  'measure-line-layer': {
    layout: round,
    paint: {
      'line-color': orElse('stroke_color', '#2D8FF3'),
      'line-width': orElse('stroke_width', 2.5),
      'line-opacity': 0.95,
    },
    filter: ['all', isLine, is('kind', 'line')],
  },
  'measure-preview-line-layer': {
    paint: {
      'line-color': when(snapped, '#32B67A', orElse('stroke_color', '#2D8FF3')),
      'line-width': when(snapped, ['+', previewWidth, 0.5], previewWidth),
      'line-opacity': 0.9,
      'line-dasharray': [2, 2],
    },
    filter: ['all', isLine, is('kind', 'preview-line')],
  },
  'measure-point-layer': {
    paint: {
      'circle-radius': 4.5,
      'circle-color': orElse('stroke_color', '#2D8FF3'),
      'circle-stroke-width': 2,
      'circle-stroke-color': '#FFFFFF',
      'circle-stroke-opacity': 0.95,
    },
    filter: isPoint,
  },
} satisfies Record<string, LayerStyle>

/**
 * One object under two layer ids, so the static and the dynamic part of the track look like one
 * line. A change made here reaches both.
 */
const liveTrack: LayerStyle = {
  layout: round,
  paint: { 'line-opacity': 0.96, 'line-color': '#19B7A7', 'line-width': 6, 'line-blur': 0.2 },
  filter: isLine,
}

/**
 * `satisfies` checks each style and still keeps the exact ids in the type, by which the table in
 * `layerStyles` can tell that no layer lacks a style. Of the live track's points only the one of
 * kind `current` is drawn.
 */
export const objectStyles = {
  ...userObjects,
  ...savedMeasurements,
  ...measuring,
  'temp-marker-layer': {
    paint: {
      'circle-radius': 8,
      'circle-color': '#007AFF',
      'circle-opacity': 0.8,
      'circle-stroke-width': 2,
      'circle-stroke-color': '#FFFFFF',
    },
  },
  'track-live-static-line-layer': liveTrack,
  'track-live-dynamic-line-layer': liveTrack,
  'track-live-point-layer': {
    paint: {
      'circle-radius': 5,
      'circle-color': '#19B7A7',
      'circle-stroke-width': 2,
      'circle-stroke-color': '#FFFFFF',
    },
    filter: is('kind', 'current'),
  },
} satisfies Record<string, LayerStyle>

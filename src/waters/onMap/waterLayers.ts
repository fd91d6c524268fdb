/*
 * Describes how waters look on the map, from the shapes up to their markers and badges. Styles are
 * written once and then joined with a source and often a zoom range, so rivers and lakes get the
 * same look from separate layers. They read the flat properties that waterShape and waterMarker
 * write, above all selected, displayIcon and the catch record. WaterOverlay picks from the
 * finished list by source name and reads the kind of a tapped water from the layer name, so both
 * names must keep their beginnings.
 */
import type { ExpressionSpecification } from 'maplibre-gl'
import { mapLayers } from '../../map/mapLayer'
import {
  byZoom,
  counted,
  dotBesidePictures,
  dotSize,
  em,
  get,
  getOr,
  givesWay,
  ifElse,
  is,
  isArea,
  isLine,
  type LayerStyle,
  nameBelow,
  round,
  underPicture,
  writing,
  zoomRanges,
} from '../../map/styleParts'

/**
 * Compares with a boolean, as waters carry it; points carry their active mark as a text.
 */
const selected = is('selected', true)

/** The base map shows the waters already; a faint colour says which of them can be opened. */
const fill: LayerStyle = {
  type: 'fill',
  paint: {
    'fill-color': ifElse(selected, '#4FC3F7', '#0288D1'),
    'fill-opacity': ifElse(selected, 0.5, 0.16),
    'fill-antialias': false,
  },
  filter: isArea,
}

/**
 * A selected line is twice as wide: at zoom 10 it measures 5 instead of 2.5.
 */
const width = (usual: number) => ifElse(selected, 2 * usual, usual)
const line: LayerStyle = {
  type: 'line',
  layout: round,
  paint: {
    'line-color': ifElse(selected, '#4FC3F7', '#0277BD'),
    'line-opacity': ifElse(selected, 0.8, 0.35),
    'line-width': byZoom(5, width(1), 10, width(2.5), 14, width(4.5)),
  },
  filter: isLine,
}

/**
 * One picture for all waters, whatever their displayIcon says.
 */
const dot: LayerStyle = {
  type: 'symbol',
  layout: { ...dotBesidePictures, 'icon-image': 'syXiao', 'icon-size': dotSize(1.2) },
}

/** Which water keeps its marker where they are crowded: the one where most was caught. */
const rank = ifElse(selected, -1000, ['-', 0, getOr('catchNum', 0)] as ExpressionSpecification)

/**
 * From afar the picture depends on the kind alone, so waters without catches bear it too. Lower
 * sort keys are placed first: 12 catches give -12, and a selected water gets -1000.
 */
const farMarker = (icon: string): LayerStyle => ({
  type: 'symbol',
  layout: {
    'icon-image': counted(icon, 'catchNum'),
    'icon-size': 1.5,
    ...givesWay,
    'symbol-sort-key': rank,
    'text-field': get('name'),
    'text-offset': [0, 1.9],
    ...nameBelow,
  },
  paint: { 'icon-opacity': 0.9, ...writing('#333333') },
})

/**
 * Close up each water brings its own picture, chosen by waterMarker. Under the small dot the name
 * moves up, as there is less picture to clear.
 */
const nearMarker: LayerStyle = {
  type: 'symbol',
  layout: {
    ...givesWay,
    'symbol-sort-key': rank,
    'icon-image': counted(get('displayIcon'), 'catchNum'),
    'icon-size': ifElse(selected, 1.65, 1.5),
    'text-field': get('name'),
    'text-offset': ifElse(is('displayIcon', 'syXiao'), em(0, 0.7), underPicture),
    ...nameBelow,
  },
  paint: writing('#333333'),
}

/**
 * May overlap, or the marker it sits on would push it out. The offset is multiplied by the icon
 * size: 10 and -10 at 0.6 put it 6 pixels to the right and 6 up.
 */
const badge = (icon: string, offset: number, ...conditions: ExpressionSpecification[]): LayerStyle => ({
  type: 'symbol',
  layout: {
    'icon-image': icon,
    'icon-size': 0.6,
    'icon-allow-overlap': true,
    'icon-anchor': 'center',
    'icon-offset': [offset, -10],
  },
  filter: ['all', ...conditions],
})

// At waters without a number of catches.
const noneCounted: ExpressionSpecification = ['<=', get('catchNum'), 0]
/**
 * The two badges exclude each other: a water with both a catch and a visit gets only that of the
 * catch. With 3 counted catches it gets neither, as the marker then bears the number.
 */
const checkMarker = badge('dakaIcon', 10, is('catch30day', false), noneCounted, is('check30day', true))
const catchMarker = badge('catchIcon', 15, is('catch30day', true), noneCounted)

/**
 * These four names must match the sources that WaterOverlay draws into.
 */
const riverShapes = { source: 'water-lines-source' }
const lakeShapes = { source: 'water-areas-source' }
const rivers = { source: 'water-line-markers-source' }
const lakes = { source: 'water-area-markers-source' }
const { far, near } = zoomRanges

/**
 * Rivers and lakes each have a fill and a line layer, because the filters go by the geometry that
 * was sent, not by the kind of water.
 */
const shapes = mapLayers('waters', {
  'water-lines-fill-layer': { ...fill, ...riverShapes },
  'water-lines-layer': { ...line, ...riverShapes },
  'water-areas-layer': { ...fill, ...lakeShapes },
  'water-areas-line-layer': { ...line, ...lakeShapes },
})

/** Above closed zones, whose borders would cross them. */
const signs = mapLayers('waterSigns', {
  'water-area-markers-small': { ...dot, ...lakes },
  'water-line-markers-small': { ...dot, ...rivers },
  'water-area-markers-far': { ...farMarker('shuiku'), ...lakes, zoom: far },
  'water-line-markers-far': { ...farMarker('heliu'), ...rivers, zoom: far },
  'water-area-check-marker-far': { ...checkMarker, ...lakes, zoom: far },
  'water-line-check-marker-far': { ...checkMarker, ...rivers, zoom: far },
  'water-area-catch-marker-far': { ...catchMarker, ...lakes, zoom: far },
  'water-line-catch-marker-far': { ...catchMarker, ...rivers, zoom: far },
  'water-area-markers-layer': { ...nearMarker, ...lakes, zoom: near },
  'water-line-markers-layer': { ...nearMarker, ...rivers, zoom: near },
  'water-area-check-marker': { ...checkMarker, ...lakes, zoom: near },
  'water-line-check-marker': { ...checkMarker, ...rivers, zoom: near },
  'water-area-catch-marker': { ...catchMarker, ...lakes, zoom: near },
  'water-line-catch-marker': { ...catchMarker, ...rivers, zoom: near },
})

/**
 * Shapes come before signs, and the overlay's filter keeps this order.
 */
export const waterLayers = [...shapes, ...signs]

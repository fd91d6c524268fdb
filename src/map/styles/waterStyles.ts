/*
 * Styles for waters, from coloured lines and areas to markers with names and small badges for
 * recent activity. Each style is built once and given to the layers for areas as well as those for
 * lines, so both kinds look alike except for their far icons. The zoom range of each layer comes
 * from the catalogue, not from here.
 */
import type { ExpressionSpecification } from 'maplibre-gl'
import {
  byZoom,
  countBadge,
  em,
  get,
  is,
  isArea,
  isLine,
  type LayerStyle,
  nameBelow,
  round,
  underPicture,
  when,
  writing,
} from './parts'

/**
 * A real boolean here, while the points in `placeStyles` carry `active` as a text. MapLibre
 * compares types strictly, so the text 'true' would not match.
 */
const selected = is('selected', true)

/** From afar a water is a patch that stands out; from near by the base map shows it better than any colour. */
const fill: LayerStyle = {
  paint: {
    'fill-color': when(selected, '#4FC3F7', '#0288D1'),
    'fill-opacity': byZoom(10, 1, 13, 0.35),
    'fill-antialias': false,
  },
  filter: isArea,
}

/**
 * Selecting doubles the width at every zoom stop, for example from 2.5 to 5 at zoom 10. The choice
 * is made inside each stop because the interpolation by zoom has to stay outermost.
 */
const width = (usual: number) => when(selected, 2 * usual, usual)
/**
 * Also draws the borders of areas. Since `isLine` lets no polygon through, a border shows only
 * where the source has it as a line.
 */
const line: LayerStyle = {
  layout: round,
  paint: {
    'line-color': when(selected, '#4FC3F7', '#0277BD'),
    'line-opacity': 1,
    'line-width': byZoom(8, width(1.5), 10, width(2.5), 12, width(3.5), 14, width(4.5), 16, width(5.5)),
  },
  filter: isLine,
}

const smallMarker: LayerStyle = {
  layout: { 'icon-image': 'syXiao', 'icon-size': 1.2, 'icon-allow-overlap': true, 'icon-anchor': 'bottom' },
}

/**
 * The picture is centred on the water, so the name starts 1.9 em lower to clear its lower half.
 */
const farMarker = (icon: string): LayerStyle => ({
  layout: {
    'icon-image': icon,
    'icon-size': 1.5,
    'icon-allow-overlap': true,
    'icon-anchor': 'center',
    'text-field': get('name'),
    'text-offset': [0, 1.9],
    ...nameBelow,
  },
  paint: { 'icon-opacity': 0.9, ...writing('#333333') },
})

/**
 * A pin stands with its foot on the place, and the name follows right below. Other pictures are
 * centred there, so their names have to start lower.
 */
const isPin = is('displayIcon', 'syXiao')
const nearMarker: LayerStyle = {
  layout: {
    'icon-image': get('displayIcon'),
    'icon-size': when(selected, 1.65, 1.5),
    'icon-allow-overlap': true,
    'icon-anchor': when(isPin, 'bottom', 'center'),
    'text-field': get('name'),
    'text-offset': when(isPin, em(0, 0), underPicture),
    ...nameBelow,
  },
  paint: writing('#333333'),
}

/**
 * MapLibre multiplies `icon-offset` by `icon-size`: an offset of 10 at size 0.6 moves the badge 6
 * pixels to the right, and the -10 moves it 6 up.
 */
const badge = (icon: string, offset: number, ...conditions: ExpressionSpecification[]): LayerStyle => ({
  layout: {
    'icon-image': icon,
    'icon-size': 0.6,
    'icon-allow-overlap': true,
    'icon-anchor': 'center',
    'icon-offset': [offset, -10],
  },
  filter: ['all', ...conditions],
})

// What anglers lately did at a water lies flat among its properties.
const noneCounted: ExpressionSpecification = ['<=', get('catchNum'), 0]
/**
 * At most one of the three badges shows. A `catchNum` above 0 shows the count; otherwise
 * `catch30day` decides for the catch icon, and only if that is false can `check30day` show its
 * own. A water without `catch30day` gets neither icon, as a missing value equals neither true nor
 * false.
 */
const checkMarker = badge('dakaIcon', 10, is('catch30day', false), noneCounted, is('check30day', true))
const catchMarker = badge('catchIcon', 15, is('catch30day', true), noneCounted)
const catchCount: LayerStyle = { ...countBadge('catchNum', [7, -8]), filter: ['>', get('catchNum'), 0] }

export const waterStyles = {
  'water-lines-fill-layer': fill,
  'water-lines-layer': line,
  'water-areas-layer': fill,
  'water-areas-line-layer': line,
  'water-area-markers-small': smallMarker,
  'water-line-markers-small': smallMarker,
  'water-area-markers-far': farMarker('shuiku'),
  'water-line-markers-far': farMarker('heliu'),
  'water-area-check-marker-far': checkMarker,
  'water-line-check-marker-far': checkMarker,
  'water-area-catch-marker-far': catchMarker,
  'water-line-catch-marker-far': catchMarker,
  'water-area-catch-count-far': catchCount,
  'water-line-catch-count-far': catchCount,
  'water-area-markers-layer': nearMarker,
  'water-line-markers-layer': nearMarker,
  'water-area-check-marker': checkMarker,
  'water-line-check-marker': checkMarker,
  'water-area-catch-marker': catchMarker,
  'water-line-catch-marker': catchMarker,
  'water-area-catch-count': catchCount,
  'water-line-catch-count': catchCount,
}

/*
 * Styles for single places and zones: ban zones with their labels, points of several types, and
 * the user's location with its accuracy. One layer draws points of all types, and its expressions
 * branch on the number in `pointype`. `layerStyles` merges the result with the other groups.
 */
import type { ExpressionSpecification } from 'maplibre-gl'
import {
  byValue,
  byZoom,
  countBadge,
  em,
  get,
  is,
  type LayerStyle,
  nameBelow,
  underPicture,
  when,
  writing,
} from './parts'

/** The point types that need a look of their own: spots, fishing grounds, shops with catches, tags. */
const spot = 8
const ground = 9
const shop = 12
const tag = 19

/** Points carry this as a text. */
const active = is('active', 'true')

/**
 * Tags, spots and grounds stand with their lower edge on the place, so a name can follow closely.
 * All other types are centred on it, and their names start at `underPicture` to clear the lower
 * half. Grounds get an empty text, so their offset has no effect. An active tag is drawn at 1.5,
 * any other active point at 1.65.
 */
const pointsImg: LayerStyle = {
  layout: {
    'icon-image': get('displayIcon'),
    'icon-size': when(is('pointype', tag), when(active, 1.5, 1.35), when(active, 1.65, 1.5)),
    'icon-allow-overlap': true,
    'icon-anchor': byValue('pointype', [tag, spot, ground], 'bottom', 'center'),
    'text-field': when(is('pointype', ground), '', get('name')),
    'text-offset': byValue('pointype', tag, em(0, 0.75), spot, em(0, 0.25), ground, em(0, 0), underPicture),
    ...nameBelow,
  },
  paint: writing('#333333'),
}

const accuracy = get('accuracy')
/**
 * Multiplies within each zoom stop instead of around the whole interpolation, because MapLibre
 * accepts `zoom` only in an outermost one. An accuracy of 30 gives a radius of 15 pixels at zoom
 * 10, 20 at 12, 30 at 14, 45 at 16 and 60 at 18.
 */
const accuracyTimes = (factor: number): ExpressionSpecification => ['*', accuracy, factor]

/**
 * In `fish-count` the type is tested first, and `all` stops at the first false condition, so
 * `fishNum` is compared for shops only. A count of 0 shows no badge.
 */
export const placeStyles = {
  'ban-zone-fill': {
    paint: { 'fill-color': get('fillColor'), 'fill-opacity': 0.3, 'fill-antialias': false },
  },
  'ban-zone-border': {
    paint: { 'line-color': get('borderColor'), 'line-width': 2, 'line-opacity': 0.85 },
  },
  'ban-zone-label': {
    layout: {
      'icon-image': 'jindiao1',
      'icon-size': 0.8,
      'icon-allow-overlap': false,
      'icon-anchor': 'center',
      'text-field': get('name'),
      'text-offset': em(0, 0.8),
      ...nameBelow,
    },
    paint: writing('#D32F2F'),
  },
  'points-small': {
    layout: {
      'icon-image': get('displayIconSmall'),
      'icon-size': when(is('pointype', tag), 0.6, 1.2),
      'icon-allow-overlap': true,
      'icon-anchor': 'bottom',
    },
  },
  'points-img': pointsImg,
  'fish-count': {
    ...countBadge('fishNum', [10, -20]),
    filter: ['all', is('pointype', shop), ['>', get('fishNum'), 0]],
  },
  'location-accuracy-circle': {
    paint: {
      'circle-radius': byZoom(
        10,
        accuracyTimes(1 / 2),
        12,
        accuracyTimes(2 / 3),
        14,
        accuracy,
        16,
        accuracyTimes(1.5),
        18,
        accuracyTimes(2),
      ),
      'circle-color': '#4381EF',
      'circle-opacity': 0.7,
      'circle-stroke-width': 1.5,
      'circle-stroke-color': '#4381EF',
      'circle-stroke-opacity': 0.4,
    },
  },
  'location-marker': {
    layout: {
      'icon-image': get('icon'),
      'icon-rotate': get('bearing'),
      'icon-rotation-alignment': 'viewport',
      'icon-allow-overlap': true,
      'icon-ignore-placement': true,
      'icon-size': 1.2,
      'icon-anchor': 'center',
    },
  },
} satisfies Record<string, LayerStyle>

import type { ExpressionSpecification } from 'maplibre-gl'
import { mapLayers } from '../../map/mapLayer'
import {
  byValue,
  byZoom,
  counted,
  dotBesidePictures,
  em,
  get,
  getOr,
  givesWay,
  ifElse,
  is,
  nameBelow,
  underPicture,
  writing,
} from '../../map/styleParts'
import { placeKind } from '../../shared/placeKind'

const { spot, fishingGround, catch: catchPoint, tideStation, marker } = placeKind

/** How much was caught there. */
const catches: ExpressionSpecification = ['min', getOr('fishNum', 0), 90]

/** Points carry this as a text. */
const active = is('active', 'true')
const source = 'points-source'
const anchor = byValue('placeType', [marker, spot, fishingGround], 'bottom', 'center')

/** Which place keeps its picture where they are crowded: first those for anglers, then where most was caught. */
const rank = ifElse(active, -1000, [
  '-',
  byValue('placeType', [spot, fishingGround, marker], 0, [tideStation, catchPoint], 100, 200),
  catches,
] as ExpressionSpecification)

const dotScale = ifElse(is('placeType', marker), 0.6, 1.2)
/** From far away dots say little but where something was caught lately; else they would cover the town. */
const fromFar = (quiet: number, usual: number) =>
  ifElse(['any', active, ['all', is('placeType', catchPoint), ['>', catches, 0]]], usual, quiet)
const scaled = (by: ExpressionSpecification) => ['*', dotScale, by] as ExpressionSpecification

export const pointLayers = mapLayers('points', {
  'points-small': {
    type: 'symbol',
    source,
    zoom: [7, 20],
    layout: {
      ...dotBesidePictures,
      'icon-image': get('displayIconSmall'),
      'icon-size': byZoom(7, scaled(fromFar(0.4, 0.6)), 10, scaled(fromFar(0.65, 1)), 11, dotScale),
      'icon-anchor': anchor,
    },
    paint: { 'icon-opacity': byZoom(10, fromFar(0.6, 1), 11, 1) },
  },
  'points-img': {
    type: 'symbol',
    source,
    zoom: [11, 20],
    layout: {
      'icon-image': counted(get('displayIcon'), 'fishNum'),
      'icon-size': ifElse(is('placeType', marker), ifElse(active, 1.5, 1.35), ifElse(active, 1.65, 1.5)),
      ...givesWay,
      'symbol-sort-key': rank,
      'icon-anchor': anchor,
      'text-field': get('name'),
      'text-offset': byValue(
        'placeType',
        marker,
        em(0, 0.75),
        [spot, fishingGround],
        em(0, 0.25),
        underPicture,
      ),
      ...nameBelow,
    },
    paint: writing('#333333'),
  },
})

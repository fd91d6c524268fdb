import {
  flat,
  type LooseRecord,
  map,
  named,
  optional,
  orElse,
  type Reader,
  record,
  text,
  textOrEmpty,
  yesNo,
} from '../../base/readers'
import { canonicalHexColor } from '../hexColor'
import { highestZoom, inOrder, readOnce, within, type ZoomRange } from '../storedStyle'
import { type EmbeddedKind, kindOfEmbedded, type MarkerKind, markerKindOf } from './markerKind'

export const labelPositions = ['top', 'bottom', 'left', 'right'] as const
type LabelPosition = (typeof labelPositions)[number]

/** How one of the user's markers looks on the map. */
export interface MarkerStyle {
  kind: MarkerKind
  fillColor: string
  shellColor: string
  borderColor: string
  insideColor: string
  /** In place of the kind's sign. */
  showsCharacter: boolean
  /** Without any, the first of the kind's name is shown. */
  character: string
  scale: number
  signScale: number
  characterScale: number
  labelPosition: LabelPosition
  sideLabelVerticalAlign: string
  labelFontSize: number
  shadow: boolean
  /** A kind of the user's own that the marker carries along. */
  embedded?: EmbeddedKind
}

const white = '#FFFFFF'

const oneOfWords = <T extends string>(usual: T, ...others: T[]): Reader<T> =>
  orElse(
    map(text, word => others.find(each => each === word.toLowerCase())),
    usual,
  )

/** Where each part of the look is stored; markers of older versions have only "icon" and "color". */
const readStored = record({
  kindKey: optional(named(['markerPresetId', 'icon'], text)),
  fillColor: optional(named(['markerFillColorHex', 'color'], canonicalHexColor)),
  shellColor: named('markerShellColorHex', orElse(canonicalHexColor, white)),
  borderColor: named('markerBorderColorHex', orElse(canonicalHexColor, white)),
  insideColor: named('markerGlyphColorHex', orElse(canonicalHexColor, white)),
  showsCharacter: named(
    'markerInnerContentType',
    map(textOrEmpty, word => word.toLowerCase() === 'text'),
  ),
  character: named('markerInnerText', textOrEmpty),
  scale: named('markerScale', within(0.7, 2, 1)),
  signScale: named('markerInnerIconScale', within(0.6, 1.6, 1)),
  characterScale: named('markerInnerTextScale', within(0.7, 1.8, 1)),
  labelPosition: named('markerLabelPosition', oneOfWords<LabelPosition>('bottom', 'top', 'left', 'right')),
  sideLabelVerticalAlign: named('markerSideLabelVerticalAlign', oneOfWords('center', 'top', 'bottom')),
  labelFontSize: named('markerLabelFontSize', within(8, 18, 12)),
  shadow: named('markerShadow', orElse(yesNo, true)),
  hasOwnKind: named('markerCustomPresetEnabled', orElse(yesNo, false)),
  ownKind: flat(
    record({
      key: named('markerCustomPresetId', textOrEmpty),
      name: named('markerCustomName', textOrEmpty),
      drawnAs: named('markerCustomGlyphPresetId', textOrEmpty),
      colour: optional(named('markerCustomColorHex', canonicalHexColor)),
    }),
  ),
})

/** Reads what markers of any age have stored. */
export const markerStyleFromJson = readOnce(readStyle)

function readStyle(style: LooseRecord): MarkerStyle {
  const { kindKey, hasOwnKind, ownKind, ...look } = readStored(style)!
  const told = markerKindOf(kindKey)
  const embedded = hasOwnKind ? { ...ownKind, colour: ownKind.colour ?? told.colour } : undefined
  const own = embedded && kindOfEmbedded(embedded)
  const kind = own ?? told
  return { ...look, kind, fillColor: look.fillColor ?? kind.colour, embedded: own && embedded }
}

export function markerStyleToJson({ kind, embedded, ...look }: MarkerStyle): LooseRecord {
  return {
    icon: kind.key,
    color: look.fillColor,
    markerVisualVersion: 2,
    markerPresetId: kind.key,
    markerShape: 'pin',
    markerFillColorHex: look.fillColor,
    markerShellColorHex: look.shellColor,
    markerBorderColorHex: look.borderColor,
    markerGlyphColorHex: look.insideColor,
    markerInnerContentType: look.showsCharacter ? 'text' : 'icon',
    markerInnerText: look.character,
    markerScale: look.scale,
    markerInnerIconScale: look.signScale,
    markerInnerTextScale: look.characterScale,
    markerLabelPosition: look.labelPosition,
    markerSideLabelVerticalAlign: look.sideLabelVerticalAlign,
    markerLabelFontSize: look.labelFontSize,
    markerShadow: look.shadow,
    markerCustomPresetEnabled: embedded !== undefined,
    markerCustomPresetId: embedded?.key ?? '',
    markerCustomName: embedded?.name ?? '',
    markerCustomGlyphPresetId: embedded?.drawnAs ?? '',
    markerCustomColorHex: embedded?.colour ?? '',
  }
}

/** The look of a new marker. */
export const newMarkerStyle = (kind = markerKindOf(''), fillColor = kind.colour): MarkerStyle => ({
  ...readStyle({}),
  kind,
  fillColor,
})

/** The sign of the new kind replaces one that was stored in the marker. */
export const withKind = (style: MarkerStyle, kind: MarkerKind): MarkerStyle =>
  kind.key === style.kind.key ? style : { ...style, kind, embedded: undefined }

/** A name beside the pin stands at its middle. */
export const withLabelAt = (style: MarkerStyle, labelPosition: LabelPosition): MarkerStyle => ({
  ...style,
  labelPosition,
  ...(['left', 'right'].includes(labelPosition) && { sideLabelVerticalAlign: 'center' }),
})

/** What a marker says about itself beside its look. */
export interface MarkerDisplay extends ZoomRange {
  showNameLabel: boolean
  visibleOnMap: boolean
}

const readDisplay = record({
  minDisplayZoom: within(0, highestZoom, 3),
  maxDisplayZoom: within(0, highestZoom, highestZoom),
  showNameLabel: orElse(yesNo, true),
  visibleOnMap: orElse(yesNo, true),
})

export const markerDisplayOf = readOnce((style: LooseRecord): MarkerDisplay => inOrder(readDisplay(style)!))

/** A marker's look in its stored form. */
export const storedStyle = (look: MarkerStyle, display: MarkerDisplay): LooseRecord => ({
  ...markerStyleToJson(look),
  ...display,
})

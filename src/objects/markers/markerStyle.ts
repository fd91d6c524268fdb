import {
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
import {
  type EmbeddedCategory,
  type MarkerCategory,
  markerCategoryOf,
  registerEmbedded,
} from './markerCategory'

export const labelPositions = ['top', 'bottom', 'left', 'right'] as const
type LabelPosition = (typeof labelPositions)[number]

/** How one of the user's markers looks on the map. */
export interface MarkerStyle {
  category: MarkerCategory
  fillColor: string
  shellColor: string
  borderColor: string
  glyphColor: string
  innerContent: 'icon' | 'text'
  /** One character; without any, the first of the category's name is shown. */
  innerCharacter: string
  scale: number
  innerIconScale: number
  innerTextScale: number
  labelPosition: LabelPosition
  sideLabelVerticalAlign: string
  labelFontSize: number
  shadow: boolean
  /** A category of the user's own that the marker carries along. */
  embedded?: EmbeddedCategory
}

const white = '#FFFFFF'

const oneOfWords = <T extends string>(usual: T, ...others: T[]): Reader<T> =>
  orElse(
    map(text, word => others.find(each => each === word.toLowerCase())),
    usual,
  )

/** Where each part of the look is stored; markers of older versions have only "icon" and "color". */
const readStored = record({
  presetId: optional(named(['markerPresetId', 'icon'], text)),
  fillColor: optional(named(['markerFillColorHex', 'color'], canonicalHexColor)),
  shellColor: named('markerShellColorHex', orElse(canonicalHexColor, white)),
  borderColor: named('markerBorderColorHex', orElse(canonicalHexColor, white)),
  glyphColor: named('markerGlyphColorHex', orElse(canonicalHexColor, white)),
  innerContent: named('markerInnerContentType', oneOfWords<'icon' | 'text'>('icon', 'text')),
  innerCharacter: named('markerInnerText', textOrEmpty),
  scale: named('markerScale', within(0.7, 2, 1)),
  innerIconScale: named('markerInnerIconScale', within(0.6, 1.6, 1)),
  innerTextScale: named('markerInnerTextScale', within(0.7, 1.8, 1)),
  labelPosition: named('markerLabelPosition', oneOfWords<LabelPosition>('bottom', 'top', 'left', 'right')),
  sideLabelVerticalAlign: named('markerSideLabelVerticalAlign', oneOfWords('center', 'top', 'bottom')),
  labelFontSize: named('markerLabelFontSize', within(8, 18, 12)),
  shadow: named('markerShadow', orElse(yesNo, true)),
  customEnabled: named('markerCustomPresetEnabled', orElse(yesNo, false)),
  customId: named('markerCustomPresetId', textOrEmpty),
  customName: named('markerCustomName', textOrEmpty),
  customGlyph: named('markerCustomGlyphPresetId', textOrEmpty),
  customColour: optional(named('markerCustomColorHex', canonicalHexColor)),
})

/** Reads what markers of any age have stored. */
export const markerStyleFromJson = readOnce(readStyle)

function readStyle(style: LooseRecord): MarkerStyle {
  const { presetId, customEnabled, customId, customName, customGlyph, customColour, ...look } =
    readStored(style)!
  const usual = markerCategoryOf(presetId)
  const embedded = customEnabled
    ? { id: customId, name: customName, glyphPresetId: customGlyph, colour: customColour ?? usual.colour }
    : undefined
  const category = embedded && registerEmbedded(embedded)
  return {
    ...look,
    category: category ?? usual,
    fillColor: look.fillColor ?? (category ?? usual).colour,
    embedded: category && embedded,
  }
}

export function markerStyleToJson({ category, embedded, ...look }: MarkerStyle): LooseRecord {
  return {
    icon: category.key,
    color: look.fillColor,
    markerVisualVersion: 2,
    markerPresetId: category.key,
    markerShape: 'pin',
    markerFillColorHex: look.fillColor,
    markerShellColorHex: look.shellColor,
    markerBorderColorHex: look.borderColor,
    markerGlyphColorHex: look.glyphColor,
    markerInnerContentType: look.innerContent,
    markerInnerText: look.innerCharacter,
    markerScale: look.scale,
    markerInnerIconScale: look.innerIconScale,
    markerInnerTextScale: look.innerTextScale,
    markerLabelPosition: look.labelPosition,
    markerSideLabelVerticalAlign: look.sideLabelVerticalAlign,
    markerLabelFontSize: look.labelFontSize,
    markerShadow: look.shadow,
    markerCustomPresetEnabled: embedded !== undefined,
    markerCustomPresetId: embedded?.id ?? '',
    markerCustomName: embedded?.name ?? '',
    markerCustomGlyphPresetId: embedded?.glyphPresetId ?? '',
    markerCustomColorHex: embedded?.colour ?? '',
  }
}

/** The look of a new marker. */
export const newMarkerStyle = (
  category = markerCategoryOf(''),
  fillColor = category.colour,
): MarkerStyle => ({
  ...readStyle({}),
  category,
  fillColor,
})

/** The sign of the new category replaces one that was stored in the marker. */
export const withCategory = (style: MarkerStyle, category: MarkerCategory): MarkerStyle =>
  category.key === style.category.key ? style : { ...style, category, embedded: undefined }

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

/*
 * Follows a marker's look from its stored fields to the picture on the map. A key leads to a kind,
 * stored fields are read into a style, and a style written out has to read back as the same style.
 * The last test goes on to the pin's SVG and picks out the character drawn in it.
 */
import { expect, test } from 'vitest'
import { markerKindOf } from './markerKind'
import { markerPicture, markerPictureName } from './markerPicture'
import { markerDisplayOf, markerStyleFromJson, markerStyleToJson, newMarkerStyle } from './markerStyle'

// Only 1 to 5 get "tag" put before them, after trimming; 6 is looked up as it stands and falls
// back to the usual kind.
test.each([
  [undefined, 'fishing_spot'],
  ['  ', 'fishing_spot'],
  [' 3 ', 'tag3'],
  [3, 'tag3'],
  ['6', 'fishing_spot'],
  ['camp', 'camp'],
  ['nobody knows it', 'fishing_spot'],
])('the key %j leads to the kind %s', (key, expected) => {
  expect(markerKindOf(key).key).toBe(expected)
})

test('a look of any age is read, within its limits', () => {
  expect(markerStyleFromJson({})).toMatchObject({
    fillColor: '#3B82F6',
    shellColor: '#FFFFFF',
    showsCharacter: false,
    labelPosition: 'bottom',
    labelFontSize: 12,
    shadow: true,
    embedded: undefined,
  })
  expect(markerStyleFromJson({ icon: 3, color: '#ff8a00' })).toMatchObject({
    kind: { key: 'tag3' },
    fillColor: '#FF8A00',
  })
  // Five digits make no colour, so the fill is that of tag3; of eight digits the first two are
  // dropped. Numbers beyond a limit move to it: scale 5 becomes 2. An own kind without a sign is
  // dropped whole.
  expect(
    markerStyleFromJson({
      markerPresetId: 'tag3',
      markerFillColorHex: '12345',
      markerShellColorHex: '80FF0000',
      markerScale: '5',
      markerInnerIconScale: 0.1,
      markerLabelFontSize: 4,
      markerLabelPosition: 'LEFT',
      markerSideLabelVerticalAlign: 'somewhere',
      markerShadow: '0',
      markerCustomPresetEnabled: true,
      markerCustomPresetId: 'without a sign',
    }),
  ).toMatchObject({
    fillColor: '#FF8A00',
    shellColor: '#FF0000',
    scale: 2,
    signScale: 0.6,
    labelFontSize: 8,
    labelPosition: 'left',
    sideLabelVerticalAlign: 'center',
    shadow: false,
    embedded: undefined,
  })
  // 30 is first cut to 22, then the pair 22 and 5 is swapped.
  expect(markerDisplayOf({ minDisplayZoom: 30, maxDisplayZoom: '5', visibleOnMap: '0' })).toEqual({
    minDisplayZoom: 5,
    maxDisplayZoom: 22,
    showNameLabel: true,
    visibleOnMap: false,
  })
})

test('a look survives being written, with a kind that only this marker has', () => {
  // No name or colour is stored here: both come from the usual kind, through the "sys_" sign and
  // the unknown key.
  const stored = {
    markerPresetId: 'of another phone',
    markerCustomPresetEnabled: true,
    markerCustomPresetId: 'of another phone',
    markerCustomGlyphPresetId: 'sys_anchor',
    markerBorderColorHex: '#101010',
    markerInnerContentType: 'text',
    markerInnerText: '钓',
  }
  const style = markerStyleFromJson(stored)
  expect(style.kind).toMatchObject({ name: '钓点', group: '自定义', colour: '#3B82F6' })
  const written = markerStyleToJson(style)
  expect(written).toMatchObject(stored)
  expect(markerStyleFromJson(written)).toEqual(style)
})

test('a pin shows one character, whatever the user has typed', () => {
  const drawn = (character: string) => {
    const style = {
      ...newMarkerStyle(markerKindOf('camp')),
      showsCharacter: true,
      character,
    }
    return decodeURIComponent(markerPicture(markerPictureName(style))!).match(/>([^<]*)<\/text>/)?.[1]
  }
  expect(drawn(' <b')).toBe('&#60;')
  // Three people and two joiners are five codes but one character to a reader.
  expect(drawn('👨‍👩‍👧家')).toBe('&#128104;&#8205;&#128105;&#8205;&#128103;')
  expect(drawn('')).toBe(`&#${'露'.codePointAt(0)};`)
})

/*
 * Checks the layout of stamps with a measure of fixed letter widths in place of a canvas, so that
 * sizes and line breaks can be worked out by hand. The tests lay out the same shot through `lay`
 * and change only the photo's size, the settings or the part of the shot that matters. The drag
 * test feeds the fractions from `dragStamp` back in as settings.
 */
import { expect, test } from 'vitest'
import { convertCoordinates, gcj02, wgs84 } from '../../base/coordinates'
import { dragStamp, layOutStamp, type Measure } from './stampLayout'
import { firstSettings, type Shot, type WatermarkSettings } from './watermarkSettings'

/** Chinese characters are as wide as high, others half of that. */
const measure: Measure = (text, { size }) => ({
  width: [...text].reduce((sum, letter) => sum + (letter > '~' && letter !== '…' ? 1 : 0.5), 0) * size,
  ascent: 0.9 * size,
  descent: 0.3 * size,
})

/**
 * Months count from 0, so 4 is May; the blanks around the address must be trimmed away.
 */
const shot: Shot = {
  time: new Date(2026, 4, 1, 6, 2, 40),
  position: gcj02(30.5, -120.25),
  address: ' 环岛南路 12 号 ',
}
const lay = (width: number, height: number, changes: Partial<WatermarkSettings> = {}, taken = shot) =>
  layOutStamp({ width, height }, taken, { ...firstSettings, ...changes }, measure)!
const textsOf = (stamp: ReturnType<typeof lay>) => stamp.texts.map(({ text }) => text)

test('a stamp grows with its photo, within limits, and lies in the lower left corner', () => {
  const figures = (width: number, height: number) => {
    const { margin, left, top, height: own, texts, logo } = lay(width, height)
    return [margin, left, Math.round(height - top - own), texts[0]?.size, texts[1]?.size, logo?.side]
  }
  // A shorter side of 3000 would give letters of 120 and 96 px, cut to 112 and 92; one of 600
  // would give a margin of 15, raised to 18.
  expect(figures(4000, 3000)).toEqual([75, 75, 75, 112, 92, 92 * 1.1])
  expect(figures(3000, 4000)).toEqual(figures(4000, 3000))
  expect(figures(600, 800)).toEqual([18, 18, 18, 28, 24, 24 * 1.1])
})

test('it tells when and where, also what is not known', () => {
  expect(textsOf(lay(4000, 3000))).toEqual([
    '2026-05-01 06:02:40',
    'Lat 30.500000N  Lng 120.250000W  WGS84',
    '环岛南路 12 号',
    'Ostrelle',
  ])
  // In China the map's own coordinates would lead another device half a kilometre astray.
  const inChina = { ...shot, position: convertCoordinates(wgs84(24.4545, 118.0745), 'gcj02') }
  // The way to GCJ-02 and back need not be exact, so the last two decimals are left open.
  expect(textsOf(lay(4000, 3000, {}, inChina))[1]).toMatch(
    /^Lat 24\.4545\d\dN {2}Lng 118\.0745\d\dE {2}WGS84$/,
  )
  const lost = lay(4000, 3000, { showTime: false, showBrand: false }, { time: shot.time, address: ' ' })
  expect(textsOf(lost)).toEqual(['Lat --  Lng --', '未知位置'])
  const nothing = { showTime: false, showCoordinates: false, showAddress: false, showBrand: false }
  expect(lay(4000, 3000, nothing)).toBeUndefined()
})

test('a long address takes two lines, breaks no number and ends in dots', () => {
  const linesOf = (address: string) => {
    const only = { showTime: false, showCoordinates: false, showBrand: false }
    return textsOf(lay(3000, 4000, only, { ...shot, address }))
  }
  const [sea, number] = ['海'.repeat(28), '12345678 号']
  // A line has 3000 - 2 * 75 = 2850 px, enough for 30 characters of 92 px. With the number it
  // would need 32.5, so the number moves down whole.
  expect(linesOf(sea + number)).toEqual([sea, number])
  expect(linesOf(sea.repeat(3))).toEqual(['海'.repeat(30), `${'海'.repeat(30)}…`])
})

test('a dragged stamp stays whole, and at its place on a photo of another size', () => {
  const live = lay(1440, 1920)
  const corner = dragStamp(live, 5000, -5000)
  const moved = lay(1440, 1920, corner)
  expect(textsOf(moved)).toEqual(textsOf(live))
  // A precision of -0.5 allows about 1.6 px, since the stamp's corner is rounded to whole pixels.
  expect([moved.left + moved.width, moved.top]).toEqual([
    expect.closeTo(1440 - live.margin, -0.5),
    expect.closeTo(live.margin, -0.5),
  ])
  const saved = lay(2100, 2800, corner)
  expect(saved.left / 2100).toBeCloseTo(moved.left / 1440, 2)
  expect(saved.top / 2800).toBeCloseTo(moved.top / 1920, 2)
})

/*
 * Puts camera notes into JPEGs with the sample code and reads them back with the app's own reader,
 * first through the server's photo list, then directly for clocks that may be wrong.
 */
import { createCanvas } from '@napi-rs/canvas'
import { afterAll, expect, test } from 'vitest'
import { readCameraNotes } from '../../src/platform/pictures/cameraNotes'
import { buildApp } from '../app'
import { withCameraNotes } from '../samples/album/cameraNotes'

const { app } = await buildApp({ now: () => Date.parse('2026-05-01T08:00:00+08:00') })
afterAll(() => app.close())

test('a sample photo tells the app when and where it was taken', async () => {
  const { photos } = (await app.inject('/stand-in/photos')).json()
  const [photo] = photos
  const { rawPayload } = await app.inject(photo.address)
  const { takenAt, position } = await readCameraNotes(new Blob([new Uint8Array(rawPayload)]))
  // The list gives seconds, Date milliseconds.
  expect(takenAt?.getTime()).toBe(photo.takenAt * 1000)
  expect(position?.lat).toBeCloseTo(photo.lat, 4)
  expect(position?.lng).toBeCloseTo(photo.lng, 4)
})

// A camera that lost its time may start again on 1 January 2000, so that day tells nothing, yet 29
// December 1999 and 3 January 2000 must still count.
test.each([
  ['1970-01-01T12:00Z', false],
  ['1980-01-01T12:00Z', false],
  ['2000-01-01T12:00Z', false],
  ['2099-05-01T12:00Z', false],
  ['1999-12-29T12:00Z', true],
  ['2000-01-03T12:00Z', true],
])('of a camera whose clock says %s, the time is known: %s', async (clock, isKnown) => {
  const jpeg = createCanvas(8, 8).toBuffer('image/jpeg')
  const photo = withCameraNotes(jpeg, { takenAt: Date.parse(clock) / 1000 })
  const { takenAt } = await readCameraNotes(new Blob([new Uint8Array(photo)]))
  expect(takenAt).toEqual(isKnown ? new Date(clock) : undefined)
})

import { afterAll, expect, test } from 'vitest'
import { readCameraNotes } from '../../src/platform/pictures/cameraNotes'
import { buildApp } from '../app'

const { app } = await buildApp({ now: () => Date.parse('2026-05-01T08:00:00+08:00') })
afterAll(() => app.close())

test('a sample photo tells the app when and where it was taken', async () => {
  const { photos } = (await app.inject('/stand-in/photos')).json()
  const [photo] = photos
  const { rawPayload } = await app.inject(photo.address)
  const { takenAt, position } = await readCameraNotes(new Blob([new Uint8Array(rawPayload)]))
  expect(takenAt?.getTime()).toBe(photo.takenAt * 1000)
  expect(position?.lat).toBeCloseTo(photo.lat, 4)
  expect(position?.lng).toBeCloseTo(photo.lng, 4)
})

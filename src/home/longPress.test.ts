/*
 * Checks when a long press yields its pin and its place, with faked time moved on by hand. Presses
 * are not awaited, since they finish only as the clock advances.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { gcj02, wgs84 } from '../common/coordinates'
import { PageLife } from '../navigation/PageLife'
import { openPreferences } from '../store/preferences'
import { memoryStorage } from '../store/storage'
import { LongPress } from './longPress'

let press: LongPress
beforeEach(async () => {
  // Nobody has agreed here, so the server is not asked and every place stays nameless.
  await openPreferences(memoryStorage())
  // Faked only after the preferences have opened, so that wait still runs on real time.
  vi.useFakeTimers()
  press = new LongPress(new PageLife(), { keepAboveSheet: () => () => {} })
  // Vitest runs a function returned from `beforeEach` as cleanup after the test.
  return () => vi.useRealTimers()
})
const pause = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)

it('shows the pin at once and its place when it has fallen, on a map of either system', async () => {
  void press.press(wgs84(24.45, 118.08))
  expect([press.pin, press.place]).toEqual([wgs84(24.45, 118.08), undefined])
  await pause(800)
  expect(press.place).toMatchObject({
    mapPosition: { system: 'wgs84' },
    position: { system: 'gcj02' },
    address: { shortAddress: '未知位置' },
    distance: undefined,
  })
  expect(press.place?.position.lng).toBeCloseTo(118.0849, 3)
})

it('forgets a pin that was taken away or set elsewhere meanwhile', async () => {
  void press.press(gcj02(24, 118))
  await pause(400)
  press.clear()
  await pause(800)
  expect(press.place).toBeUndefined()
  // The second press comes at 400 ms. At 800 the first finds another pin and gives up; at 1200 the
  // second sets its place.
  void press.press(gcj02(24, 118))
  await pause(400)
  void press.press(gcj02(25, 119))
  await pause(400)
  expect(press.place).toBeUndefined()
  await pause(400)
  expect(press.place?.position).toEqual(gcj02(25, 119))
})

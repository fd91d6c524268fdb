/*
 * Checks the order in which a press becomes known: the pin at once, the place after 800
 * milliseconds, the address whenever it arrives. Time is faked, so each test steps to the moments
 * between these events.
 */
import { reaction } from 'mobx'
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest'
import { gcj02, wgs84 } from '../base/coordinates'
import { PageLife } from '../common/PageLife'
import { addressAt } from '../location/placeAddress'
import { readAddressAnswer } from '../location/placeNames'
import { openPreferences } from '../store/preferences'
import { memoryStorage } from '../store/storage'
import { LongPress } from './LongPress'

vi.mock('../location/placeAddress', () => ({ addressAt: vi.fn() }))

let press: LongPress
beforeEach(async () => {
  await openPreferences(memoryStorage())
  vi.mocked(addressAt).mockResolvedValue(undefined)
  vi.useFakeTimers()
  press = new LongPress(new PageLife())
  // vitest runs a function returned from `beforeEach` as cleanup after the test.
  return () => vi.useRealTimers()
})
/**
 * The async variant also lets promise callbacks run, without which the address would not arrive.
 */
const pause = (milliseconds: number) => vi.advanceTimersByTimeAsync(milliseconds)

test('shows the pin at once, its place when it has fallen, and the address when that is known', async () => {
  const late = readAddressAnswer({ city: '厦门市' })
  // This timer starts here and not when the address is asked for; the pauses of 800 and 1200 add
  // up to its 2000.
  vi.mocked(addressAt).mockReturnValue(new Promise(resolve => setTimeout(() => resolve(late), 2000)))
  press.press(wgs84(24.45, 118.08))
  expect([press.pin, press.place]).toEqual([wgs84(24.45, 118.08), undefined])
  await pause(800)
  expect(press.place).toMatchObject({ mapPosition: { system: 'wgs84' }, position: { system: 'gcj02' } })
  expect(press.place?.position.lng).toBeCloseTo(118.0849, 3)
  expect(press.address).toBeUndefined()
  await pause(1200)
  expect(press.address?.city).toBe('厦门市')
})

test('forgets a pin that was taken away or set elsewhere meanwhile', async () => {
  press.press(gcj02(24, 118))
  await pause(400)
  press.clear()
  await pause(800)
  expect([press.place, press.address]).toEqual([undefined, undefined])
  press.press(gcj02(24, 118))
  await pause(400)
  press.press(gcj02(25, 119))
  await pause(400)
  // The first press's timer has just fired, but found another pin; the second one's fires at 1200.
  expect(press.place).toBeUndefined()
  await pause(400)
  expect(press.place?.position).toEqual(gcj02(25, 119))
  expect(press.address?.shortAddress).toBe('未知位置')
})

test('opens one sheet for two quick presses on one place', async () => {
  const opened = vi.fn()
  onTestFinished(reaction(() => press.place, opened))
  const place = gcj02(24, 118)
  press.press(place)
  await pause(100)
  // The same object is passed twice, but each press copies it. So the first timer, at 800, finds a
  // different pin and does nothing, and only the one at 900 sets the place.
  press.press(place)
  await pause(1600)
  expect(press.place?.position).toEqual(place)
  expect(opened).toHaveBeenCalledOnce()
})

/*
 * Checks how place names cling to a moving position, with a faked name server and a fake clock.
 * Each test starts from one named fix in 厦门市, moves through shareMove or shareWithNames and reads
 * the outcome from currentLocation. That object and the question timing inside shareLocation are
 * module state that outlives a test, so beforeEach publishes the starting fix anew.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { convertCoordinates, wgs84 } from '../base/coordinates'
import { openPreferences } from '../store/preferences'
import { memoryStorage } from '../store/storage'
import { currentLocation } from './currentLocation'
import type { LocationFix } from './locationFix'
import { shareMove, shareWithNames } from './shareLocation'

const server = vi.hoisted(() => ({ reverseGeocode: vi.fn() }))
vi.mock('./api', () => server)

const at = (lat: number, lng: number): LocationFix => ({
  wgs84: wgs84(lat, lng),
  gcj02: convertCoordinates(wgs84(lat, lng), 'gcj02'),
  isIpLocation: false,
})

/** Half a minute after the move. */
async function movedTo(lat: number, lng: number) {
  shareMove(at(lat, lng))
  // Longer than the 20 seconds that must lie between two answered questions, so the next move may
  // ask again.
  await vi.advanceTimersByTimeAsync(30_000)
  return currentLocation.fix?.city
}

beforeEach(async () => {
  await openPreferences(memoryStorage())
  vi.useFakeTimers()
  // It carries no namedAt, so distances count from this very point because a city is set.
  currentLocation.publish({ ...at(24.48, 118.09), city: '厦门市', district: '思明区', address: '环岛路' })
  server.reverseGeocode.mockReset()
})

test('the names of a town stay for some streets, and give way to those of the next one', async () => {
  server.reverseGeocode.mockResolvedValue({ city: '漳州市' })
  // About 300 metres, below the 500 from which new names are asked for.
  expect(await movedTo(24.482, 118.092)).toBe('厦门市')
  expect(server.reverseGeocode).not.toHaveBeenCalled()
  expect(await movedTo(24.51, 117.65)).toBe('漳州市')
  expect(currentLocation.fix?.district).toBeUndefined()
})

test('many small steps lead to another town, too', async () => {
  server.reverseGeocode.mockResolvedValue({ city: '漳州市' })
  // Each step is about 100 metres, but distance counts from where the names were found, so the
  // sixth is past 500.
  for (let i = 1; i <= 20; i++) await movedTo(24.48, 118.09 - i * 0.001)
  expect(currentLocation.fix?.city).toBe('漳州市')
})

test('without a network a far place has no name rather than a wrong one', async () => {
  server.reverseGeocode.mockRejectedValue(new Error('away'))
  expect(await movedTo(26.07, 119.3)).toBeUndefined()
})

test('a start without a network knows the town of the last one, and asks again once the network is back', async () => {
  const phone = new EventTarget()
  vi.stubGlobal('addEventListener', phone.addEventListener.bind(phone))
  vi.stubGlobal('removeEventListener', phone.removeEventListener.bind(phone))
  server.reverseGeocode.mockRejectedValue(new Error('away'))
  await shareWithNames(at(24.481, 118.091))
  expect(currentLocation.fix).toMatchObject({ city: '厦门市', address: '环岛路' })
  // Two kilometres on may be across a river, and in another province.
  await shareWithNames(at(24.5, 118.1))
  expect([currentLocation.fix?.city, currentLocation.fix?.province]).toEqual([undefined, undefined])

  // The reset also clears the call count, so the single call below is the one after the network
  // returned.
  server.reverseGeocode.mockReset().mockResolvedValue({ city: '福州市' })
  phone.dispatchEvent(new Event('online'))
  await vi.advanceTimersByTimeAsync(1000)
  expect(currentLocation.fix?.city).toBe('福州市')
  expect(server.reverseGeocode).toHaveBeenCalledOnce()
  vi.unstubAllGlobals()
})

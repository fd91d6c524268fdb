/*
 * Checks that results kept from an earlier search get their distance from where the user is now.
 * The search runs first and fills the store, then a position is published, and only then are the
 * kept results read.
 */
import 'fake-indexeddb/auto'
import { expect, test, vi } from 'vitest'
import { wgs84 } from '../../base/coordinates'
import { currentLocation } from '../../location/currentLocation'
import { fixFromPhone } from '../../location/locationFix'
import { openPreferences } from '../../store/preferences'
import { memoryStorage } from '../../store/storage'
import { findLastResults, searchKeyword } from './api'

vi.mock('../../net/api', () => ({
  apiRequest: async () => ({
    code: 100,
    data: [
      { name: '厦门', lat: 24.447, lon: 118.072, distance: '443' },
      { name: '筼筜湖', lat: 24.475, lon: 118.09, distance: '441', bbox: [118.07, 24.47, 118.11, 24.48] },
    ],
  }),
}))

test('without a network a found place is as far away as it is now, not as when it was asked for', async () => {
  await openPreferences(memoryStorage())
  await searchKeyword('厦门')
  currentLocation.publish(fixFromPhone({ position: wgs84(24.45, 118.067), time: Date.now() }))
  const [station, lake] = (await findLastResults('厦门'))!.value
  // The phone's WGS84 position and the station's GCJ-02 one differ in numbers but mark nearly the
  // same spot, so the 443 of the answer must be gone.
  expect(station!.distance).toBeLessThan(100)
  // The lake has a box, for which measuredAnew gives no distance.
  expect(lake!.distance).toBeUndefined()
})

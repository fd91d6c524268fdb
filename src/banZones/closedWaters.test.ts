/*
 * Checks that a zone heard of only in the view is added to those of the whole country. The server
 * is mocked, while storage runs on a simulated IndexedDB and preferences in memory.
 */
import 'fake-indexeddb/auto'
import { expect, test, vi } from 'vitest'
import { wgs84 } from '../base/coordinates'
import { apiGet } from '../net/api'
import { openPreferences } from '../store/preferences'
import { memoryStorage } from '../store/storage'
import { closedWaters } from './closedWaters'

vi.mock('../net/api')

test('a zone that the server adds while the app is open counts on all pages at once', async () => {
  await openPreferences(memoryStorage())
  // A triangle whose ring ends where it began. It has neither season nor `isCurrentlyBanned`, so
  // it counts as banned.
  const zone = (name: string, west: number) => ({
    type: 'Feature',
    properties: { name },
    geometry: {
      type: 'Polygon',
      coordinates: [
        [
          [west, 24],
          [west + 0.1, 24],
          [west + 0.1, 24.1],
          [west, 24],
        ],
      ],
    },
  })
  const answer = (...features: object[]) =>
    vi.mocked(apiGet).mockResolvedValue({ code: 100, data: { type: 'FeatureCollection', features } })
  // Each point lies 0.07 east and 0.03 north of its zone's corner, below the slanted side and so
  // inside.
  const isClosed = () => [118.07, 119.07].map(lng => closedWaters.isClosed(wgs84(24.03, lng)))

  answer(zone('old', 118))
  await closedWaters.fetchAll()
  expect(isClosed()).toEqual([true, false])
  answer(zone('new', 119))
  const box = { west: 119, south: 24, east: 119.2, north: 24.2, system: 'wgs84' as const }
  // This answer holds only `new`. The first point stays closed because `old` is still known from
  // `fetchAll`.
  await closedWaters.fetchInView({ box, zoom: 12 }, new AbortController().signal)
  expect(isClosed()).toEqual([true, true])
})

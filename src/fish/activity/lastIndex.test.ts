/*
 * Checks when a kept fishing index may be shown again: for the same day and species, at a place
 * not too far off, and outside waters closed to fishing. The network is mocked, while
 * fake-indexeddb supplies the browser database that Node lacks. The order matters: one answer is
 * fetched so that it is kept, then the closed waters are loaded, and last the network is made to
 * fail.
 */
import 'fake-indexeddb/auto'
import { expect, test, vi } from 'vitest'
import { closedWaters } from '../../banZones/closedWaters'
import { convertCoordinates, gcj02, wgs84 } from '../../base/coordinates'
import { apiRequest } from '../../net/api'
import { networkFailure } from '../../net/errors'
import { openPreferences } from '../../store/preferences'
import { memoryStorage } from '../../store/storage'
import { fetchMapIndexData, findLastIndex, type IndexSubject } from './api'

/**
 * Longitude comes first, as GeoJSON wants it, and the last point repeats the first to close the
 * ring. The eastern edge lies at 118.05.
 */
const ring = [
  [118, 24.4],
  [118.05, 24.4],
  [118.05, 24.5],
  [118, 24.5],
  [118, 24.4],
]
const closedWater = { type: 'Feature', geometry: { type: 'Polygon', coordinates: [ring] }, properties: {} }
// Vitest moves this above the imports, so the api module already gets the mocked calls.
vi.mock('../../net/api', () => ({
  apiRequest: vi.fn(async () => ({ code: 100, data: { hourly: [{ hours: '06', score: 73 }] } })),
  apiGet: async () => ({ code: 100, data: { type: 'FeatureCollection', features: [closedWater] } }),
}))

const signal = new AbortController().signal

test('an index is found again on its own day only, also a few kilometres on, but not at closed water', async () => {
  await openPreferences(memoryStorage())
  const asked: IndexSubject = {
    day: '2026-08-10',
    position: gcj02(24.48, 118.09),
    fishId: '101',
    fishingType: 't',
  }
  await fetchMapIndexData(signal, asked)
  const found = async (other: Partial<IndexSubject>) =>
    (await findLastIndex({ ...asked, ...other }, { ofUser: true }))?.value.hourly[0]?.score
  // About 7 km from the place that was asked for, and before any closed water is known.
  expect(await found({ position: gcj02(24.45, 118.03) })).toBe(73)
  expect(await found({ day: '2026-08-11' })).toBeUndefined()
  expect(await found({ fishId: '102' })).toBeUndefined()

  await closedWaters.fetchAll()
  // The second place is some 30 m east of the ring and still counts as closed; the third, some 200
  // m away, does not.
  const [atSea, onTheShore, farther] = [wgs84(24.45, 118.03), wgs84(24.45, 118.0503), wgs84(24.45, 118.052)]
  expect([await found({ position: convertCoordinates(farther, 'gcj02') })]).toEqual([73])
  // With the network failing from here on, the refusal below cannot come from a server's answer.
  vi.mocked(apiRequest).mockRejectedValue(networkFailure())
  for (const place of [atSea, onTheShore]) {
    const position = convertCoordinates(place, 'gcj02')
    expect(await found({ position })).toBeUndefined()
    await expect(fetchMapIndexData(signal, { ...asked, position })).rejects.toThrow('此处禁钓')
  }
})

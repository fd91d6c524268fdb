import 'fake-indexeddb/auto'
import { expect, onTestFinished, test, vi } from 'vitest'
import { keepAllBanZones } from '../../banZones/api'
import { dayMs } from '../../base/chinaTime'
import { wgs84 } from '../../base/coordinates'
import { apiGet } from '../../net/api'
import { session } from '../../store/session'
import { openTestMap } from '../onMap/testMap'
import { BanZoneOverlay } from './BanZoneOverlay'

vi.mock('../../net/api')
vi.mock('../../common/popups/dialogs', () => ({}))

const square = (west: number, size: number) => [
  [west, 24],
  [west + size, 24],
  [west + size, 24 + size],
  [west, 24 + size],
  [west, 24],
]
const zone = (west: number, isCurrentlyBanned: boolean) => ({
  type: 'Feature',
  geometry: { type: 'MultiPolygon', coordinates: [[square(west, 1), square(west, 0.5)]] },
  properties: { isCurrentlyBanned },
})
const region = { box: { west: 118, south: 24, east: 121, north: 25, system: 'wgs84' as const }, zoom: 8 }
const [closed, onItsIsland, inSeason] = [wgs84(24.7, 118.7), wgs84(24.2, 118.2), wgs84(24.7, 120.7)]

test('a guest sees where fishing is forbidden, also after a start without a network, and on another day in doubt', async () => {
  const start = async () => {
    const { home, drawn } = await openTestMap([])
    await session.logout()
    const zones = new BanZoneOverlay(home)
    return async () => {
      await zones.refresh(region, new AbortController().signal).catch(() => {})
      const drawnAsClosed = drawn('ban-zone-source').map(({ properties }) => properties?.isCurrentlyBanned)
      return { drawnAsClosed, isClosed: [closed, onItsIsland, inSeason].map(place => zones.isClosed(place)) }
    }
  }
  const noon = Date.parse('2026-03-31T12:00:00+08:00')
  vi.setSystemTime(noon)
  onTestFinished(() => void vi.useRealTimers())
  const data = { type: 'FeatureCollection', features: [zone(118, true), zone(120, false)] }
  vi.mocked(apiGet).mockResolvedValueOnce({ code: 100, data })
  const seen = { drawnAsClosed: [true, false], isClosed: [true, false, false] }
  const lookAtOpenMap = await start()
  expect(await lookAtOpenMap()).toEqual(seen)

  vi.mocked(apiGet).mockRejectedValue(new Error('offline'))
  const lookAgain = await start()
  expect(await lookAgain()).toEqual(seen)
  vi.setSystemTime(noon + dayMs)
  const inDoubt = { drawnAsClosed: [true, true], isClosed: [true, false, true] }
  for (const look of [lookAtOpenMap, await start()]) expect(await look()).toEqual(inDoubt)
})

test('without a network, zones far from where the user looked last show, too', async () => {
  vi.mocked(apiGet).mockReset()
  const data = { type: 'FeatureCollection', features: [zone(110, true), zone(118, true)] }
  vi.mocked(apiGet).mockResolvedValueOnce({ code: 100, data })
  await keepAllBanZones()
  await keepAllBanZones()
  expect(apiGet).toHaveBeenCalledOnce()

  vi.mocked(apiGet).mockRejectedValue(new Error('offline'))
  const { home } = await openTestMap([])
  const zones = new BanZoneOverlay(home)
  const far = { ...region, box: { ...region.box, west: 110, east: 111 } }
  await zones.refresh(far, new AbortController().signal).catch(() => {})
  expect(zones.isClosed(wgs84(24.7, 110.7))).toBe(true)
})

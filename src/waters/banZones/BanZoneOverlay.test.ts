/*
 * Takes the ban zone overlay through several starts of the app, with and without a network, and
 * looks at which zones it draws and which places closedWaters holds for closed. startApp loads the
 * modules anew, so a start forgets what the former one had in memory, while the fake IndexedDB
 * stays until the next test. The function look refreshes the overlay before it reports.
 */
import 'fake-indexeddb/auto'
import { IDBFactory } from 'fake-indexeddb'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { wgs84 } from '../../base/coordinates'

vi.mock('../../net/api')
vi.mock('../../common/popups/dialogs', () => ({}))

const square = (west: number, size: number) => [
  [west, 24],
  [west + size, 24],
  [west + size, 24 + size],
  [west, 24 + size],
  [west, 24],
]
/**
 * The second ring is a hole in the south-west quarter. In the zone at 118 the place 24.7, 118.7 is
 * closed, while 24.2, 118.2 lies in the hole and is not.
 */
const zone = (west: number, isCurrentlyBanned: boolean, season?: string) => ({
  type: 'Feature',
  geometry: { type: 'MultiPolygon', coordinates: [[square(west, 1), square(west, 0.5)]] },
  properties: { isCurrentlyBanned, season },
})
/**
 * Takes in the zones at 118 and 120 but not the one at 110, and its zoom is above the 6 from which
 * the overlay fetches.
 */
const region = { box: { west: 118, south: 24, east: 121, north: 25, system: 'wgs84' as const }, zoom: 8 }
const places = {
  closed: wgs84(24.7, 118.7),
  island: wgs84(24.2, 118.2),
  open: wgs84(24.7, 120.7),
  far: wgs84(24.7, 110.7),
}

beforeEach(() => {
  globalThis.indexedDB = new IDBFactory()
})
// setSystemTime also replaces the date without fake timers, and this puts the real one back.
afterEach(() => void vi.useRealTimers())

/** An app that has just started, with what the phone has kept. Without zones it has no network. */
async function startApp(zones?: object[]) {
  // The modules of the app are imported below and not at the top, as they have to be loaded after
  // this reset to begin without state.
  vi.resetModules()
  const { apiGet } = await import('../../net/api')
  vi.mocked(apiGet).mockReset()
  if (zones)
    vi.mocked(apiGet).mockResolvedValue({ code: 100, data: { type: 'FeatureCollection', features: zones } })
  else vi.mocked(apiGet).mockRejectedValue(new Error('offline'))
  const { openTestMap } = await import('../onMap/map.testing')
  const { session } = await import('../../store/session')
  const { BanZoneOverlay } = await import('./BanZoneOverlay')
  const { closedWaters } = await import('../../banZones/closedWaters')
  const { home, drawn } = await openTestMap([])
  await session.logout()
  const overlay = new BanZoneOverlay(home)
  const look = async () => {
    // Without a network, refresh shows the last known zones and then throws, so the error is
    // dropped and the drawing is still looked at.
    await overlay.refresh(region, new AbortController().signal).catch(() => {})
    const isClosed = Object.entries(places).filter(([, place]) => closedWaters.isClosed(place))
    return {
      drawnAsClosed: drawn('ban-zone-source').map(({ properties }) => properties?.isCurrentlyBanned),
      closed: isClosed.map(([name]) => name),
    }
  }
  return { look, apiGet, closedWaters }
}

// The pair tells whether the second zone is banned on 31 March, as answered, and on 1 April, as
// worked out from what was kept. A season from 04-01 turns false into true overnight, one from
// 06-01 leaves it false, and without a season the zone becomes banned.
test.each([
  ['a season that begins overnight', '04-01/08-31', [false, true], ['closed', 'open']],
  ['a season that goes on', '03-01/08-31', [true, true], ['closed', 'open']],
  ['no season for months', '06-01/08-31', [false, false], ['closed']],
  ['an unknown season, in doubt', undefined, [false, true], ['closed', 'open']],
] as const)('without a network the map knows of %s', async (_, season, [today, tomorrow], closedThen) => {
  vi.setSystemTime('2026-03-31T12:00:00+08:00')
  const { look, apiGet } = await startApp([zone(118, true, '01-01/12-31'), zone(120, today, season)])
  expect((await look()).drawnAsClosed).toEqual([true, today])
  vi.mocked(apiGet).mockRejectedValue(new Error('offline'))

  vi.setSystemTime('2026-04-01T12:00:00+08:00')
  // First the app that is still running, then one started again, which can have the zones only
  // from what was stored.
  for (const lookAgain of [look, (await startApp()).look])
    expect(await lookAgain()).toEqual({ drawnAsClosed: [true, tomorrow], closed: closedThen })
})

test('without a network, zones far from where the user looked last are known, too', async () => {
  const { apiGet, closedWaters } = await startApp([zone(110, true), zone(118, true)])
  await closedWaters.fetchAll()
  // The second call must be content with what the first one fetched.
  await closedWaters.fetchAll()
  expect(apiGet).toHaveBeenCalledOnce()
  expect((await (await startApp()).look()).closed).toEqual(['closed', 'far'])
})

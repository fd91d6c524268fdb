/*
 * Checks which of several sources supplies the position where the map opens: the phone's
 * measurement, a stored measured one, a stored rough one or the network's guess. Each test runs
 * startApp with a pretended phone and stored texts, then looks at what findStartPosition returns
 * and what currentLocation holds. The sources differ in latitude, 24 to 27, so the number alone
 * tells which one won. The browser globals and the network answer are replaced for each run and
 * put back afterwards.
 */
import { afterEach, beforeAll, describe, expect, test, vi } from 'vitest'
import { type Gcj02, gcj02 } from '../base/coordinates'
import { memoryStorage } from '../store/storage'

const answers = vi.hoisted(() => ({ ip: undefined as { position: Gcj02 } | undefined }))
vi.mock('./api', () => ({
  // The rejection is created only while no answer is set, so a test without one behaves like a
  // phone offline.
  fetchIpCoordinate: async () => answers.ip ?? Promise.reject(new Error('请求失败')),
  reverseGeocode: async () => ({ city: '厦门市', district: '思明区' }),
}))

const hour = 3_600_000
/**
 * Mixes key names and gives the longitude as text, which the stored reader has to accept. Without
 * a type the place counts as gcj02.
 */
const kept = (lat: number, hoursAgo: number) => ({
  place: JSON.stringify({ latitude: lat, lng: '118.1' }),
  time: String(Date.now() - hoursAgo * hour),
})

interface Phone {
  permission: 'granted' | 'prompt' | 'denied'
  /** Missing: the phone measures nothing. */
  measures?: number
  /** Milliseconds that it needs for it. */
  takes?: number
}

/** A run of the app: what the phone says and remembers. Latitudes tell the positions apart. */
async function startApp(phone: Phone, stored: Record<string, string> = {}, late = () => {}) {
  // Gives every run new module state, as a restarted app has. The modules under test must
  // therefore be imported below, after the globals are stubbed, and openPreferences must come from
  // the same new set as they do.
  vi.resetModules()
  vi.stubGlobal('document', new EventTarget())
  vi.stubGlobal('navigator', {
    permissions: { query: async () => ({ state: phone.permission }) },
    geolocation: {
      clearWatch() {},
      watchPosition(measured: (position: unknown) => void, failed: (error: Error) => void) {
        // Fails within the call itself, whereas a measurement arrives through a timer.
        if (phone.measures === undefined) failed(new Error('no signal'))
        else
          setTimeout(measured, phone.takes, {
            timestamp: 0,
            coords: { latitude: phone.measures, longitude: 118.1 },
          })
      },
    },
  })
  const { openPreferences } = await import('../store/preferences')
  const storage = memoryStorage(stored)
  await openPreferences(storage)
  const { currentLocation } = await import('./currentLocation')
  const { findStartPosition } = await import('./startPosition')
  const start = await findStartPosition(late)
  return { start, storage, currentLocation }
}

describe('the position where the map opens', () => {
  // The first load takes a while; it is nothing that a test should wait for.
  beforeAll(() => import('./startPosition'), 60_000)
  afterEach(() => {
    vi.unstubAllGlobals()
    answers.ip = undefined
  })

  const device = kept(25, 1)
  const stored = { locationInfo: device.place, locationInfoTime: device.time }
  const ip = kept(26, 2)
  const storedIp = { ipLocationInfo: ip.place, ipLocationInfoTime: ip.time }
  // Only the time is used: 25 hours is one more than a measured position holds.
  const outdated = { locationInfoTime: kept(0, 25).time }
  const secondsAgo = { locationInfoTime: String(Math.round(Date.now() / 1000) - 60) }

  test.each<[string, Phone, Record<string, string>, number | undefined]>([
    ['the phone wins over all that is stored', { permission: 'granted', measures: 24 }, stored, 24],
    ['a stored one of the last day', { permission: 'granted' }, { ...stored, ...storedIp }, 25],
    ['a time in seconds counts as well', { permission: 'granted' }, { ...stored, ...secondsAgo }, 25],
    [
      'the rough one when that is older',
      { permission: 'granted' },
      { ...stored, ...storedIp, ...outdated },
      26,
    ],
    [
      'no measured one once the user refused',
      { permission: 'denied', measures: 24 },
      { ...stored, ...storedIp },
      26,
    ],
    ['no question either', { permission: 'prompt', measures: 24 }, stored, 27],
    ['the network tells when nothing is known', { permission: 'denied' }, {}, 27],
  ])('%s', async (_, phone, texts, expected) => {
    // The network could answer in every case, so any result other than 27 shows that an earlier
    // source was preferred.
    answers.ip = { position: gcj02(27, 118.1) }
    const { start, currentLocation } = await startApp(phone, texts)
    // One decimal allows 0.05 degrees, more than the shift between the two coordinate systems.
    expect((start?.isIpLocation ? start.gcj02 : start?.wgs84)?.lat).toBeCloseTo(expected ?? 0, 1)
    expect(currentLocation.position).toEqual(start?.gcj02)
  })

  // 0.03 hours are 108 seconds and 0.5 are 30 minutes; the limit for exactPosition lies between
  // them.
  test.each([
    [0.03, true],
    [0.5, false],
  ])('one of %s hours ago is good to count from: %s', async (hours, expected) => {
    const { place, time } = kept(25, hours)
    const phone: Phone = { permission: 'granted' }
    const { currentLocation } = await startApp(phone, { locationInfo: place, locationInfoTime: time })
    expect(currentLocation.exactPosition !== undefined).toBe(expected)
  })

  test('is unknown without phone, memory and network', async () => {
    expect((await startApp({ permission: 'denied' })).start).toBeUndefined()
  })

  test('follows later when the phone needs long, as after a journey', async () => {
    // The fake clock keeps running along with real time, because startApp waits for timeouts that
    // the test cannot advance meanwhile.
    vi.useFakeTimers({ shouldAdvanceTime: true, advanceTimeDelta: 200 })
    const late = vi.fn()
    const { start, currentLocation } = await startApp(
      { permission: 'granted', measures: 24, takes: 5000 },
      stored,
      late,
    )
    // The start has already settled for the stored position; the measured one replaces it only
    // when `late` is called.
    expect(start?.wgs84.lat).toBeCloseTo(25, 1)
    await vi.waitFor(() => expect(late).toHaveBeenCalledOnce())
    expect(currentLocation.fix?.wgs84.lat).toBeCloseTo(24, 1)
    vi.useRealTimers()
  })

  test('gets its names afterwards and is remembered with them', async () => {
    const { currentLocation, storage } = await startApp({ permission: 'granted', measures: 24 })
    // Names are not awaited by the start, so the test polls for them. The share that publishes
    // them also saves them, which is why the stored text is read only afterwards.
    await vi.waitFor(() => expect(currentLocation.fix?.city).toBe('厦门市'))
    expect(JSON.parse(storage.texts.get('locationInfo') ?? '')).toMatchObject({
      district: '思明区',
      type: 'gcj02',
    })
  })
})

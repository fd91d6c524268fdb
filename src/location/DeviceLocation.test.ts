/*
 * Tests how DeviceLocation shares one phone among many callers, with fake timers and a phone that
 * answers only on command. A test either settles a pending measurement by hand or moves the phone,
 * which calls the running watchers. Time is advanced around the limits in the class: a fix stays
 * fresh for 5000 ms, and each caller has a time limit of its own.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { wgs84 } from '../base/coordinates'
import type { PhonePosition } from '../platform/geolocation'
import { DeviceLocation } from './DeviceLocation'

const xiamen = { position: wgs84(24.45, 118.07) }

/** A phone that measures when the test says so. */
function testPhone() {
  // One entry for each call of measure, so its length tells how often the phone was really asked.
  const measurements: Deferred<PhonePosition>[] = []
  const watchers = new Set<(position: PhonePosition) => void>()
  const location = new DeviceLocation({
    measure() {
      const measurement = deferred<PhonePosition>()
      measurements.push(measurement)
      return measurement.promise
    },
    watch(_, measured) {
      watchers.add(measured)
      return () => watchers.delete(measured)
    },
  })
  return {
    location,
    measurements,
    moveTo: (to: typeof xiamen) => watchers.forEach(watcher => void watcher({ ...to, time: Date.now() })),
  }
}

interface Deferred<T> {
  promise: Promise<T>
  resolve: (value: T) => void
  reject: (error: Error) => void
}
/**
 * The executor of a Promise runs at once, so both functions are set before they are returned; the
 * ! tells TypeScript so.
 */
function deferred<T>(): Deferred<T> {
  let resolve!: (value: T) => void
  let reject!: (error: Error) => void
  const promise = new Promise<T>((yes, no) => {
    resolve = yes
    reject = no
  })
  return { promise, resolve, reject }
}

describe('the phone as a source of positions', () => {
  beforeEach(() => void vi.useFakeTimers())
  afterEach(() => void vi.useRealTimers())

  test('gives one measurement to all who wait, and keeps it for some seconds', async () => {
    const { location, measurements } = testPhone()
    const both = [location.request(2000), location.request(2000)]
    measurements[0]?.resolve({ ...xiamen, time: Date.now() })
    for (const fix of await Promise.all(both)) expect(fix.wgs84).toEqual(xiamen.position)
    expect(measurements).toHaveLength(1)

    // After 4000 ms the fix is still within its 5000 and is given again; 2000 later it is 6000
    // old, and a second measurement starts.
    vi.advanceTimersByTime(4000)
    expect((await location.request(2000)).gcj02.system).toBe('gcj02')
    vi.advanceTimersByTime(2000)
    // Nobody answers this request, so the catch is there for a rejection that no one awaits.
    void location.request(2000).catch(() => undefined)
    expect(measurements).toHaveLength(2)
  })

  test('lets a caller give up alone: running updates and more patient callers go on', async () => {
    const { location, measurements, moveTo } = testPhone()
    const seen: number[] = []
    const stop = location.updates(1000, fix => seen.push(fix.wgs84.lat), vi.fn())
    // The expectation is attached before the clock moves, so the rejection finds a handler when it
    // comes.
    const hasty = expect(location.request(2000)).rejects.toThrow('定位超时')
    const patient = location.request(10_000)
    await vi.advanceTimersByTimeAsync(2000)
    await hasty
    // The measurement fails while updates run, so measure returns without rejecting anyone, and
    // the patient caller gets the next position from the watcher.
    measurements[0]?.reject(new Error('no signal'))
    await vi.advanceTimersByTimeAsync(0)
    moveTo(xiamen)
    expect((await patient).wgs84).toEqual(xiamen.position)
    moveTo({ ...xiamen, position: wgs84(24.46, 118.07) })
    stop()
    // Comes after stop, so `seen` keeps just the two latitudes before it.
    moveTo(xiamen)
    expect(seen).toEqual([24.45, 24.46])
  })

  test('asks anew where running updates have said nothing for a while', async () => {
    const { location, measurements, moveTo } = testPhone()
    location.updates(1000, vi.fn(), vi.fn())
    moveTo(xiamen)
    expect((await location.request(2000)).wgs84).toEqual(xiamen.position)
    // The update left a fresh fix behind, which answers the request without any measurement.
    expect(measurements).toHaveLength(0)
    vi.advanceTimersByTime(600_000)
    const asked = location.request(2000)
    measurements[0]?.resolve({ position: wgs84(24.6, 118.07), time: Date.now() })
    expect((await asked).wgs84.lat).toBe(24.6)
  })

  test('says so when the phone cannot measure, and tries again for the next caller', async () => {
    const { location, measurements } = testPhone()
    const refused = expect(location.request(2000)).rejects.toThrow('定位失败')
    measurements[0]?.reject(new Error('no signal'))
    await refused
    await vi.advanceTimersByTimeAsync(0)
    // The failed measurement has cleared `measuring` by now, so this request starts a second one,
    // found at index 1.
    const next = location.request(2000)
    measurements[1]?.resolve({ ...xiamen, time: Date.now() })
    expect((await next).isIpLocation).toBe(false)
  })
})

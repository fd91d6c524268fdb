/*
 * Plays the plugin's part: errors handed to the callback of the mocked `watchPosition` show
 * whether the locator starts another watch, while each one still reaches the follower.
 */
import { Geolocation } from '@capacitor/geolocation'
import { expect, test, vi } from 'vitest'
import { hourMs } from '../base/chinaTime'
import { phoneLocator } from './geolocation'

vi.mock('@capacitor/geolocation', () => ({
  Geolocation: { watchPosition: vi.fn(), clearWatch: vi.fn(async () => {}) },
}))

test('a watch that has found no satellites begins again, and one that is refused asks nobody anew', async () => {
  const watch = vi.mocked(Geolocation.watchPosition).mockResolvedValue('1')
  const failed = vi.fn()
  const stop = phoneLocator.watch(4000, vi.fn(), failed)
  const end = async (code: string) => {
    await vi.waitFor(() => expect(watch).toHaveBeenCalled())
    const [options, tell] = watch.mock.lastCall!
    expect(options.timeout).toBeGreaterThan(hourMs)
    watch.mockClear()
    tell(null, { code })
    // A new watch first awaits the old one's end and the permission, so a count taken at once
    // would be 0.
    await new Promise(done => setTimeout(done, 20))
    return watch.mock.calls.length
  }
  expect([await end('OS-PLUG-GLOC-0010'), failed.mock.calls.length]).toEqual([1, 1])
  // Uses the watch that the first error began, so the order matters; `failed` counts on from 1 to
  // 2.
  expect([await end('OS-PLUG-GLOC-0003'), failed.mock.calls.length]).toEqual([0, 2])
  stop()
})

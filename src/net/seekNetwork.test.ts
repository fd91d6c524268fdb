/*
 * Drives learnReach, seekNetwork and keepTrying together through two outages, with the server's
 * answer replaced by one shared object whose status the test changes between tries. Agreement and
 * app state are stubbed, so that the growing pauses alone decide when the server is asked again.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { learnReach, onNetworkReturn, seekNetworkBy } from './networkReturn'
import { seekNetwork } from './seekNetwork'

const server = { status: 0 }
vi.mock('./fetchReply', () => ({ fetchReply: async () => server }))
vi.mock('../store/agreement', () => ({ isPrivacyAgreed: () => true }))
vi.mock('../platform/appState', () => ({ onAppState: () => () => undefined }))
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('a server that answers again is noticed each time, though nothing else asks it and the phone tells nothing', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('navigator', { onLine: true })
  seekNetworkBy(seekNetwork)
  const noticed = vi.fn()
  onNetworkReturn(noticed)
  for (const times of [1, 2]) {
    server.status = 502
    learnReach(false)
    await vi.advanceTimersByTimeAsync(10_000)
    expect(noticed).toHaveBeenCalledTimes(times - 1)
    server.status = 200
    // Long enough for the next try even after the pauses have grown, and for the 30 seconds that
    // learnReach keeps between two reports.
    await vi.advanceTimersByTimeAsync(60_000)
    expect(noticed).toHaveBeenCalledTimes(times)
  }
})

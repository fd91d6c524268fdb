/*
 * Checks on fake timers that a refusal leads to one repeated question, which ends with the first
 * good answer.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { tileNetwork } from './tileNetwork'

beforeEach(() => void vi.useFakeTimers())
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

test('tiles that a source has refused are asked for again until it gives them', async () => {
  let status = 403
  const fetch = vi.fn(async (_: string) => new Response(null, { status }))
  vi.stubGlobal('fetch', fetch)
  const before = tileNetwork.returns
  for (const tile of ['/1', '/2', '/3']) tileNetwork.refused(tile)
  // Ten minutes hold two pauses of five; the timer set for the first tile keeps the others out.
  await vi.advanceTimersByTimeAsync(10 * 60_000)
  expect([fetch.mock.calls, tileNetwork.returns]).toEqual([[['/1'], ['/1']], before])
  status = 200
  await vi.advanceTimersByTimeAsync(10 * 60_000)
  expect([fetch.mock.calls.length, tileNetwork.returns]).toEqual([3, before + 1])
})

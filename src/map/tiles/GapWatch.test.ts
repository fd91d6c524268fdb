/*
 * Leads one `GapWatch` through a whole course of events on a faked clock: gaps appear while the
 * map moves, it comes to rest, the source finishes loading, and the gaps close.
 */
import type { Map as Engine } from 'maplibre-gl'
import { expect, test, vi } from 'vitest'
import { lacksTiles } from '../engineInsides'
import { GapWatch } from './GapWatch'
import { hasGaps } from './gaps'

vi.mock('./gaps')
vi.mock('../engineInsides')

test('gaps are late, then coming or refused, but nothing is said while the map moves', () => {
  vi.useFakeTimers()
  let isMoving = false
  let isLoaded = false
  const engine = { isMoving: () => isMoving, isSourceLoaded: () => isLoaded, triggerRepaint: () => {} }
  const watch = new GapWatch()
  // Each step must last at least the 100 milliseconds between two looks, or `look` returns before
  // it checks for gaps.
  const after = (milliseconds: number) => {
    vi.advanceTimersByTime(milliseconds)
    watch.look(engine as unknown as Engine, 'base', 'ground')
    return watch.gap
  }
  vi.mocked(lacksTiles).mockReturnValue(true)
  vi.mocked(hasGaps).mockReturnValue(true)
  isMoving = true
  // The first look only notes when the gaps began. Five seconds of moving don't get past `late`,
  // because patience counts from the last movement.
  expect([after(1000), after(200), after(5000)]).toEqual([undefined, 'late', 'late'])
  isMoving = false
  // At rest for 900 milliseconds, then for 1800: only the second exceeds the patience of 1000.
  expect([after(900), after(900)]).toEqual(['late', 'coming'])
  isLoaded = true
  expect(after(200)).toBe('refused')
  vi.mocked(hasGaps).mockReturnValue(false)
  expect(after(200)).toBeUndefined()
  vi.useRealTimers()
})

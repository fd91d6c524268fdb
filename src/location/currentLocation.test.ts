/*
 * Checks with a faked clock when a measured place stops counting as the present one, and how often
 * observers run for it.
 */
import { autorun } from 'mobx'
import { expect, test, vi } from 'vitest'
import { minuteMs } from '../base/chinaTime'
import { wgs84 } from '../base/coordinates'
import { openPreferences } from '../store/preferences'
import { memoryStorage } from '../store/storage'
import { currentLocation } from './currentLocation'
import { fixFromPhone } from './locationFix'
import { shareMove } from './shareLocation'

vi.mock('./placeNames', () => ({ placeNamesAt: async () => undefined }))

test('a place is the present one as long as the phone says so, and no page is drawn again for that', async () => {
  await openPreferences(memoryStorage())
  vi.useFakeTimers()
  const measured = () =>
    shareMove(fixFromPhone({ position: wgs84(24.45, 118.07), time: Date.now(), accuracy: 8 }))
  // Gets one entry per run of the autorun, so its length also shows that repeated measurements
  // cause no further run.
  const seen: boolean[] = []
  const stop = autorun(() => seen.push(currentLocation.exactPosition !== undefined))
  // Whoever looks at the app now and then is no longer where he was in the morning.
  measured()
  // Passing time alone notifies no observer; lookAtAge has to be called for that.
  const pass = (minutes: number) => {
    vi.advanceTimersByTime(minutes * minuteMs)
    currentLocation.lookAtAge()
  }
  // Six minutes pass in all, twice the limit of three, but each measurement comes after two and
  // renews the place.
  for (const _ of [1, 2, 3]) {
    pass(2)
    measured()
  }
  expect(seen).toEqual([false, true])
  pass(50)
  expect(seen).toEqual([false, true, false])
  measured()
  expect(seen).toEqual([false, true, false, true])
  // The clock was wrong until now.
  vi.setSystemTime(Date.now() - 60 * minuteMs)
  // The measurement now lies an hour ahead, and a negative age counts as unknown.
  expect(currentLocation.exactWithin(minuteMs)).toBeUndefined()
  stop()
  vi.useRealTimers()
})

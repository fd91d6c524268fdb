/*
 * Runs the camera against a fake map, a fake recording and fake timers, and counts the flights of
 * the map. One test goes through a whole recording in order, so each step builds on the state that
 * the earlier ones left.
 */
import { runInAction } from 'mobx'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { wgs84 } from '../../base/coordinates'
import { makeModel } from '../../base/model'
import { PageLife } from '../../common/PageLife'
import { currentLocation } from '../../location/currentLocation'
import { fixFromPhone } from '../../location/locationFix'
import type { HomeMap } from '../../map/mapOverlay'
import { openPreferences } from '../../store/preferences'
import { memoryStorage } from '../../store/storage'
import { FollowingCamera } from './FollowingCamera'

class Track {
  session?: { status: 'recording' | 'paused' } = { status: 'recording' }
  constructor() {
    makeModel(this)
  }
}
/**
 * vi.mock is moved above the imports, so the object it hands out must be hoisted as well. The test
 * sets `recording` before it builds the camera.
 */
const track = vi.hoisted(() => ({ recording: undefined as unknown as Track }))
vi.mock('../recording/recording', () => track)

class FakeMap {
  running = true
  moving?: 'user' = undefined
  showsPlace = false
  camera = { center: wgs84(23, 118), zoom: 17, bearing: 80 }
  flyTo = vi.fn()
  letSignsFade = vi.fn()
  constructor() {
    // The centre is not observed, so setting it by hand sets off no reaction.
    makeModel(this, { flyTo: false, letSignsFade: false, camera: false })
  }
}

beforeEach(async () => {
  vi.useFakeTimers()
  await openPreferences(memoryStorage())
})
afterEach(() => void vi.useRealTimers())

test('the map stays for a while at what the user opens, in a pause where he has moved it, and ends facing north', () => {
  track.recording = new Track()
  const map = new FakeMap()
  const life = new PageLife()
  const home = { life, map, mode: 'recording', overlay: () => ({ heading: 80 }) } as unknown as HomeMap
  const camera = new FollowingCamera(home)
  const arrive = (lat: number) => {
    currentLocation.publish(fixFromPhone({ position: wgs84(lat, 118), time: 1 }))
    // Longer than the 120 ms by which the camera delays its following.
    vi.advanceTimersByTime(200)
  }
  const move = (moving?: 'user') =>
    runInAction(() => {
      map.moving = moving
    })
  const change = (session: Track['session']) =>
    runInAction(() => {
      track.recording.session = session
    })
  arrive(24)
  expect(map.flyTo).toHaveBeenCalledOnce()
  // The mocked flyTo moves nothing, so the test puts the centre where the flight would have ended.
  // The next position is about 0.1 m away, below the 0.2 m that count as a move.
  map.camera.center = wgs84(24, 118)
  arrive(24.000001)
  expect(map.flyTo).toHaveBeenCalledOnce()
  camera.lookAway()
  arrive(24.05)
  expect(map.flyTo).toHaveBeenCalledOnce()
  // The ten seconds since lookAway are over, and the camera flies back by itself.
  vi.advanceTimersByTime(10_000)
  expect(map.flyTo).toHaveBeenCalledTimes(2)

  const showPlace = (shown: boolean) => {
    runInAction(() => {
      map.showsPlace = shown
    })
    vi.advanceTimersByTime(200)
  }
  showPlace(true)
  arrive(24.06)
  expect(map.flyTo).toHaveBeenCalledTimes(2)
  showPlace(false)
  // Closing the place is enough to bring the map back; no new position is needed.
  expect(map.flyTo).toHaveBeenCalledTimes(3)
  map.flyTo.mockClear()

  move('user')
  // Letting go starts the wait for the return, which the pause below must cancel: 20 seconds later
  // there is still no flight.
  move()
  arrive(24.1)
  expect(camera.wandering).toBe(true)
  change({ status: 'paused' })
  arrive(24.2)
  vi.advanceTimersByTime(20_000)
  expect(map.flyTo).not.toHaveBeenCalled()

  change(undefined)
  // Just the centre is passed, without a bearing, at the end of the track.
  expect(map.flyTo).toHaveBeenLastCalledWith(wgs84(24, 118))
  life.end()
})

import { beforeEach, expect, test, vi } from 'vitest'
import { dayMs, hourMs } from '../base/chinaTime'
import { convertCoordinates, gcj02 } from '../base/coordinates'
import type { Danger } from '../shared/sky/danger'
import { isOpen, type Stretch } from '../shared/sky/judgement'
import { openPreferences } from '../store/preferences'
import { memoryStorage } from '../store/storage'
import { currentLocation } from './currentLocation'
import { LatestDangers } from './latestDangers'

const now = Date.parse('2027-07-20T14:00:00+08:00')
beforeEach(async () => {
  await openPreferences(memoryStorage())
  vi.useFakeTimers({ toFake: ['Date'], now })
})

const at = (hour: number) => new Date(now + (hour - 14) * hourMs)
const lasting = (danger: Danger, from: number, until: number, isForEverybody = true): Stretch => ({
  from: at(from),
  until: at(until),
  isForEverybody,
  dangers: [{ danger, from: at(from), until: at(until) }],
})

const memory = () => {
  const rows = new Map<string, unknown>()
  return {
    get: async (id: string) => rows.get(id),
    set: async (id: string, row: unknown) => void rows.set(id, row),
  }
}

const harbour = gcj02(21.75, 111.96)
const nextDoor = gcj02(21.755, 111.965)
const inland = gcj02(22.2, 111.8)
const told = (dangers: readonly Stretch[]) => dangers.map(({ dangers }) => dangers[0]!.danger)

test('the newest list holds on all pages near its place, and on none elsewhere', () => {
  const latest = new LatestDangers(memory())
  const [morning, storm] = [new Date(now - 5 * hourMs), [lasting('storm', 16, 40)]]
  latest.learn(harbour, { dangers: storm })
  const own = { dangers: [lasting('fog', 20, 22), lasting('flood', 0, 30)] }
  expect(told(latest.at(nextDoor, own, morning))).toEqual(['flood', 'storm'])
  const later = { dangers: [lasting('thunder', 14 + 20 * 24, 17 + 20 * 24)] }
  expect(told(latest.at(nextDoor, later, morning))).toEqual(['thunder', 'storm'])
  expect(told(latest.at(inland, own, morning))).toEqual(['fog', 'flood'])
  // What is newer knows better, and of days beyond the list's reach it says nothing.
  expect(told(latest.at(nextDoor, own, new Date(now + 1)))).toEqual(['fog', 'flood'])
  expect(told(latest.at(nextDoor, own, morning, new Date(now + 5 * dayMs)))).toEqual(['fog', 'flood'])
})

test('waves close the reef next door, whose own answer is older, and not the sheltered shore', () => {
  const latest = new LatestDangers(memory())
  latest.learn(harbour, { dangers: [lasting('swell', 15, 40, false)] })
  const isOpenAt = (isExposed: boolean) => isOpen(latest.at(nextDoor, { isExposed }), at(16), at(17))
  expect([isOpenAt(true), isOpenAt(false)]).toEqual([false, true])
})

test('out at sea all pages about the user’s place go by the last that was heard ashore', () => {
  const latest = new LatestDangers(memory())
  latest.learn(harbour, { dangers: [lasting('storm', 20, 40)] })
  const atSea = gcj02(21.5, 112.1)
  const morning = new Date(now - 5 * hourMs)
  expect(latest.at(atSea, { dangers: [] }, morning)).toEqual([])
  currentLocation.publish({ gcj02: atSea, wgs84: convertCoordinates(atSea, 'wgs84'), isIpLocation: false })
  expect(told(latest.at(atSea, { dangers: [] }, morning))).toEqual(['storm'])
})

test('whoever looked at a lake behind the dunes is still warned of the waves before them', () => {
  const latest = new LatestDangers(memory())
  latest.learn(harbour, { dangers: [lasting('thunder', 15, 16)] })
  const reef = { isExposed: true, dangers: [lasting('swell', 15, 40), lasting('fog', 20, 22)] }
  expect(told(latest.at(nextDoor, reef, new Date(now - hourMs)))).toEqual(['swell', 'thunder'])
})

test('the list is there after a start without a network, and forbids nothing once it has run out', async () => {
  const store = memory()
  const before = new LatestDangers(store)
  before.learn(harbour, { dangers: [{ ...lasting('storm', 16, 40), until: undefined }] })
  await vi.waitFor(async () => expect(await store.get('all')).toBeDefined())
  const after = new LatestDangers(store)
  await after.recall()
  expect(told(after.at(nextDoor))).toEqual(['storm'])
  vi.setSystemTime(now + 5 * dayMs)
  expect(after.at(nextDoor)).toEqual([])
  // Nor does one that a clock gone wrong has dated into the future.
  vi.setSystemTime(now - 2 * dayMs)
  expect(after.at(nextDoor)).toEqual([])
})

/*
 * Checks which warnings hold at a place when lists from several places and times compete with the
 * page's own answer. The tests teach a LatestDangers some lists, then ask it about a position and
 * compare the kinds of danger that come back. The date is faked and the preferences are fresh for
 * each test, and each test has its own store, so no list leaks from one into the next.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { dayMs, hourMs } from '../base/chinaTime'
import { type Gcj02, gcj02 } from '../base/coordinates'
import { closes, type Danger, type Ground, grounds } from '../shared/sky/danger'
import { isOpen, type Judged, type Stretch } from '../shared/sky/judgement'
import { openPreferences } from '../store/preferences'
import { memoryStorage } from '../store/storage'
import { LatestDangers } from './latestDangers'

const now = Date.parse('2027-07-20T14:00:00+08:00')
beforeEach(async () => {
  await openPreferences(memoryStorage())
  // Only Date is faked: real timers keep running, which vi.waitFor needs further down.
  vi.useFakeTimers({ toFake: ['Date'], now })
})

/**
 * Hours count from midnight of the faked day and may leave it: 40 is 16:00 on the next day, -60 is
 * noon three days before.
 */
const at = (hour: number) => new Date(now + (hour - 14) * hourMs)
const lasting = (danger: Danger, from: number, until: number): Stretch => ({
  from: at(from),
  until: at(until),
  closes: grounds.filter(ground => closes(danger, ground)),
  dangers: [{ danger, from: at(from), until: at(until) }],
})

/**
 * Two instances given the same memory see the same rows, which is how a restart is played through.
 */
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
/**
 * Looks at the first danger of each stretch, which is enough as lasting() makes stretches with
 * just one.
 */
const told = (dangers: readonly Stretch[]) => dangers.map(({ dangers }) => dangers[0]!.danger)

test('the newest list holds on all pages near its place, and on none elsewhere', () => {
  const latest = new LatestDangers(memory())
  // Five hours apart is within the six that count as equally new, so between these neighbours the
  // later list wins and the page's fog is dropped. Its flood stays, being a river's own.
  const [morning, storm] = [new Date(now - 5 * hourMs), [lasting('storm', 16, 40)]]
  latest.learn(harbour, { dangers: storm })
  const own = { dangers: [lasting('fog', 20, 22), lasting('flood', 0, 30)] }
  expect(told(latest.at(nextDoor, own, morning))).toEqual(['flood', 'storm'])
  // Twenty days ahead lies past the end of the learnt list, so the page's own thunder is kept
  // beside the storm.
  const later = { dangers: [lasting('thunder', 14 + 20 * 24, 17 + 20 * 24)] }
  expect(told(latest.at(nextDoor, later, morning))).toEqual(['thunder', 'storm'])
  expect(told(latest.at(inland, own, morning))).toEqual(['flood', 'fog'])
  // What is newer knows better, and of days beyond the list's reach it says nothing.
  expect(told(latest.at(nextDoor, own, new Date(now + 1)))).toEqual(['flood', 'fog'])
  expect(told(latest.at(nextDoor, own, morning, new Date(now + 5 * dayMs)))).toEqual(['flood', 'fog'])
})

test('waves close the reef next door, whose own answer is older, and not the sheltered shore', () => {
  const latest = new LatestDangers(memory())
  latest.learn(harbour, { dangers: [lasting('swell', 15, 40)], knowsWaves: true })
  // Without dangers of its own the page adds no list, and only the ground decides what the learnt
  // swell closes.
  const isOpenAt = (ground: Ground) => isOpen(latest.at(nextDoor, { ground }), 'shore', at(16), at(17))
  expect([isOpenAt('reef'), isOpenAt('shore')]).toEqual([false, true])
})

test('out on the rock neither a calm pond nor the calm of last week hides this morning’s swell', () => {
  const latest = new LatestDangers(memory())
  const rock = gcj02(21.7, 112)
  const hear = (hour: number, position: Gcj02, answer: Partial<Judged>) => {
    vi.setSystemTime(at(hour))
    latest.learn(position, answer)
  }
  // This calm is 68 hours older than the swell heard at 8, far beyond the six hours, so it has no
  // say although it is nearer.
  hear(-60, gcj02(21.72, 112.02), { dangers: [], knowsWaves: true })
  hear(8, gcj02(21.78, 112), { dangers: [lasting('swell', 8, 40)], knowsWaves: true })
  // The nearest list so far, but it doesn't know of waves and so can't stand for a calm sea.
  hear(9, gcj02(21.71, 112), { dangers: [] })
  expect(told(latest.at(rock))).toEqual(['swell'])
  // Of those that are about as new, the nearest to the sea in question counts.
  hear(10, gcj02(21.7, 112.1), { dangers: [], knowsWaves: true })
  expect(told(latest.at(rock))).toEqual(['swell'])
  // At about 3.5 km this is the nearest list that knows of waves, and the swell, being older,
  // can't add to it.
  hear(11, gcj02(21.73, 112.01), { dangers: [], knowsWaves: true })
  expect(told(latest.at(rock))).toEqual([])
  // The calm of a bay next door, though newer, is not that of the rock.
  hear(12, gcj02(21.705, 112), { dangers: [], knowsWaves: true })
  // The page's own list lies at distance 0 and is therefore the nearest. Newer lists nearby may
  // add waves to it but not remove them.
  const own = { dangers: [lasting('swell', 8, 40)], knowsWaves: true, ground: 'reef' } as const
  expect(told(latest.at(rock, own, at(10)))).toEqual(['swell'])
})

test('an answer that judges no hours takes back no warning, and is judged by the phone where there is none', () => {
  const latest = new LatestDangers(memory())
  // Reckoned stretches are the phone's own judgement, and are returned as they are while no list
  // holds here.
  const answer = { reckoned: [lasting('fog', 20, 22)] }
  expect(told(latest.at(harbour, answer, new Date(now)))).toEqual(['fog'])
  latest.learn(harbour, { dangers: [lasting('storm', 16, 40)] })
  expect(told(latest.at(harbour, answer, new Date(now + 1)))).toEqual(['storm'])
})

test('whoever looked at a lake behind the dunes is still warned of the waves before them', () => {
  const latest = new LatestDangers(memory())
  latest.learn(harbour, { dangers: [lasting('thunder', 15, 16)] })
  // Air and sea are settled apart: the harbour's newer list brings the thunder and displaces the
  // fog, while the swell comes from the one list that knows of waves.
  const reef = { knowsWaves: true, dangers: [lasting('swell', 15, 40), lasting('fog', 20, 22)] }
  expect(told(latest.at(nextDoor, reef, new Date(now - hourMs)))).toEqual(['swell', 'thunder'])
})

test('the list is there after a start without a network, and forbids nothing once it has run out', async () => {
  const store = memory()
  const before = new LatestDangers(store)
  before.learn(harbour, { dangers: [{ ...lasting('storm', 16, 40), until: undefined }] })
  // Learning saves in the background, after what was kept has been read, so the test waits for the
  // row before it starts anew.
  await vi.waitFor(async () => expect(await store.get('all')).toBeDefined())
  const after = new LatestDangers(store)
  await after.recall()
  expect(told(after.at(nextDoor))).toEqual(['storm'])
  // The storm has no end of its own, but the list that tells of it reaches only some days ahead
  // and has ended by now.
  vi.setSystemTime(now + 5 * dayMs)
  expect(after.at(nextDoor)).toEqual([])
  // Nor does one that a clock gone wrong has dated into the future.
  vi.setSystemTime(now - 2 * dayMs)
  expect(after.at(nextDoor)).toEqual([])
})

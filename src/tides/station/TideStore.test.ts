/*
 * Runs TideStore on preferences in memory, a plain Map for the payloads and a clock that tests
 * move by hand. Each test calls startWith for a fresh store, then looks at what the store returns
 * and at what is left in the Map and in the index text. The clock is set back before each test,
 * because some of them move it.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { openPreferences } from '../../store/preferences'
import { memoryStorage } from '../../store/storage'
import { TideStore } from './TideStore'
import { tideDays } from './tideDays'

/**
 * Has to be the key under which TideStore keeps its index, since tests both seed the index and
 * read it back through it.
 */
const indexKey = 'offline_tide_index_v1'
/**
 * The store reads this through a closure, so a new value here is at once the store's time.
 */
let now: number
let payloads: Map<string, string>
let preferences: ReturnType<typeof memoryStorage>

/**
 * The texts have to be in place before the preferences are opened. Payloads begin empty on each
 * call, so a test that needs some puts them in afterwards.
 */
async function startWith(texts: Record<string, string> = {}) {
  preferences = memoryStorage(texts)
  await openPreferences(preferences)
  payloads = new Map()
  const store = new TideStore(
    {
      get: async key => payloads.get(key),
      set: async (key, payload) => void payloads.set(key, payload),
      remove: async key => void payloads.delete(key),
    },
    () => now,
  )
  return store
}

beforeEach(() => {
  now = new Date('2026-06-10T12:00:00+08:00').getTime()
})

test('a day that was seen is shown again without the server, until the day after it has passed', async () => {
  const store = await startWith()
  const signal = new AbortController().signal
  const fetchDay = vi.fn(async () => ({ stationName: '厦门' }) as Record<string, unknown>)
  const days = tideDays('15010', store, fetchDay)
  await days.load(signal, '2026-06-10')

  expect(await days.known('2026-06-10')).toEqual({
    value: expect.objectContaining({ stationName: '厦门' }),
    time: new Date(now),
  })
  expect(await days.known('2026-06-11')).toBeUndefined()
  now = new Date('2026-06-11T23:59:00+08:00').getTime()
  expect(await days.known('2026-06-10')).toBeDefined()
  now = new Date('2026-06-12T00:01:00+08:00').getTime()
  expect(await days.known('2026-06-10')).toBeUndefined()
})

test('what was to be the weather of a day is forgotten when days have passed, its tides and dangers stay', async () => {
  const store = await startWith()
  const dangers = [{ from: 1, dangers: [{ danger: 'storm', from: 1, until: 2 }] }]
  const chartTides = [{ dateTime: 1, height: 300, weathers: { skyCon: 'CLEAR_DAY' } }]
  const answer = { chartTides, dangers, fishingTimeList: [{ start: 5, end: 7 }] }
  const days = tideDays('15010', store, async () => answer)
  for (const day of ['2026-06-11', '2026-06-12']) await days.load(new AbortController().signal, day)
  const known = async (day: string) => {
    const { hours, fishingWindows, dangers } = (await days.known(day))!.value
    return [hours[0]!.height, hours[0]!.weather?.skycon, fishingWindows.length, dangers?.length]
  }
  expect(await known('2026-06-11')).toEqual([3, 'CLEAR_DAY', 1, 1])
  expect(await known('2026-06-12')).toEqual([3, undefined, 0, 1])
})

// With t as the start: 1 is kept at t, 2 at t+1, then 1 is looked at again at t+2 and 3 is kept at
// t+3. The limit is 2, so 2 has waited longest and goes, though 1 was saved earlier.
test('the least recently used days make room, with their payloads', async () => {
  const store = await startWith({ [indexKey]: JSON.stringify({ version: 3, maxEntries: 2, entries: [] }) })
  await store.keep('1', '2026-06-10', { a: 1 })
  now++
  await store.keep('2', '2026-06-10', { a: 2 })
  now++
  await store.find('1', '2026-06-10')
  now++
  // Both start without waiting for each other. The store's queue runs the find after the keep, so
  // neither writes an index that lacks the other's change.
  await Promise.all([store.keep('3', '2026-06-10', { a: 3 }), store.find('3', '2026-06-10')])
  expect(await store.find('2', '2026-06-10')).toBeUndefined()
  expect(await store.find('1', '2026-06-10')).toMatchObject({ value: { a: 1 } })
  expect(payloads.size).toBe(2)
  // The store rewrites the index but carries over the version and limit that it found there.
  expect(JSON.parse(preferences.texts.get(indexKey)!)).toMatchObject({ version: 3, maxEntries: 2 })
})

// Two entries share an id here, and only the expiry tells them apart. A third points to JSON that
// breaks off, and a fourth has no id, which must not spoil the reading of the others.
test('a dead entry is dropped, a live one of the same day stays', async () => {
  const entry = { entryId: '1|2026-06-10', stationNo: '1', date: '2026-06-10', lastAccessAt: 5 }
  const store = await startWith({
    [indexKey]: JSON.stringify({
      entries: [
        { ...entry, payloadKey: 'old', expireAt: now - 1 },
        { ...entry, payloadKey: 'new', expireAt: now + 1 },
        { entryId: '2|2026-06-10', payloadKey: 'broken', expireAt: now + 1 },
        { stationNo: 'without an id' },
      ],
    }),
  })
  // Filled only now, because startWith has just replaced the Map.
  payloads = payloads.set('old', '{"a":1}').set('new', '{"a":2}').set('broken', '{"a":')
  expect(await store.find('1', '2026-06-10')).toMatchObject({ value: { a: 2 } })
  expect(await store.find('2', '2026-06-10')).toBeUndefined()
  // The first find removed the expired entry's payload, the second the one that couldn't be
  // parsed.
  expect([...payloads.keys()]).toEqual(['new'])
})

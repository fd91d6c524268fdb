/*
 * Runs in the browser and offers `fill` and `measure` on `window` to the script that opens the
 * page. `fill` stores a list under a name made from its count, and `measure` reads the list of the
 * same name, so the two need the same count. `measure` first times the reading, then changes
 * records one by one and notes when an observer sees each change and when its storing is done.
 */
import { autorun } from 'mobx'
import { anyRecord, listOf, number, optional, record, text } from '../../src/base/readers'
import { openPreferences } from '../../src/store/preferences'
import { RecordList } from '../../src/store/RecordList'
import { writeRecords } from '../../src/store/writeRecords'

/** As large as a marker with its look, its place and what the server knows of it. */
const readMarker = record({
  id: text,
  title: text,
  description: optional(text),
  geometry: anyRecord,
  style: anyRecord,
  syncMeta: anyRecord,
  tagIds: listOf(text),
  updatedAt: number,
})

const marker = (index: number) => ({
  id: `marker_${index}`,
  title: `钓点${index}`,
  description: '涨潮前两小时，矶石外侧水深四米，'.repeat(8),
  geometry: { type: 'Point', coordinates: [118 + index / 10_000, 24.4] },
  style: { icon: 'fish', color: '#ff8800', size: 1.2, label: true, minZoom: 8, maxZoom: 18 },
  syncMeta: { syncState: 'pending', version: 3, opId: `op_upsert_${index}`, dirtyFields: ['title', 'style'] },
  tagIds: ['tag_a', 'tag_b'],
  updatedAt: 1_780_000_000_000 + index,
})

/**
 * A timer, not just a resolved promise: other tasks get their turn before it goes on.
 */
const pause = () => new Promise(resolve => setTimeout(resolve))

/** The longest that nothing else could run meanwhile, in milliseconds. */
async function longestHold(work: Promise<unknown>): Promise<number> {
  let [longest, last, working] = [0, performance.now(), true]
  // Sends itself one message after the other while the work goes on. Each waits until the thread
  // is free, so the longest gap between two is the longest hold. Timers would not do, as browsers
  // stretch nested ones to some milliseconds.
  const { port1, port2 } = new MessageChannel()
  port1.onmessage = () => {
    const now = performance.now()
    longest = Math.max(longest, now - last)
    last = now
    if (working) port2.postMessage(0)
  }
  port2.postMessage(0)
  await work
  working = false
  // Gives the message still under way its turn, so that the last stretch of the work counts too.
  await pause()
  return longest
}

async function fill(count: number) {
  const markers = new RecordList(`markers${count}`, { read: readMarker })
  await writeRecords(write => {
    for (let index = 0; index < count; index++) write.put(markers, marker(index))
  })
}

/** Reads a list as the app does at its start, some times: the machine's other business counts least in the best. */
async function readAnew(count: number) {
  const times = { reading: Number.POSITIVE_INFINITY, hold: Number.POSITIVE_INFINITY }
  let markers = new RecordList(`markers${count}`, { read: readMarker })
  for (let round = 0; round < 8; round++) {
    // A new list for each round, since one that is loaded already would have nothing left to show.
    // The last one goes to the caller, loaded.
    markers = new RecordList(`markers${count}`, { read: readMarker })
    const start = performance.now()
    // Both figures keep their own minimum, so they may come from different rounds.
    times.hold = Math.min(times.hold, await longestHold(markers.load()))
    times.reading = Math.min(times.reading, performance.now() - start)
  }
  return { markers, ...times }
}

async function measure(count: number) {
  const { markers, reading, hold } = await readAnew(count)
  const seen: number[] = []
  const stored: number[] = []
  let changedAt = 0
  const stop = autorun(() => {
    // `autorun` runs once at once, while `changedAt` is still 0, and that run must not count.
    // Reading `items` here is what makes it run again at a change.
    if (markers.items.length === count && changedAt) seen.push(performance.now() - changedAt)
  })
  for (let round = 0; round < 200; round++) {
    // 7919 shares no factor with either count, so the changes jump about the list: among 10,000
    // they go 0, 7919, 5838 and meet no record twice, among 100 they meet each one twice. The id
    // stays, so the record is replaced and the length holds.
    const changed = { ...marker((round * 7919) % count), title: `改名${round}` }
    changedAt = performance.now()
    await markers.put(changed)
    stored.push(performance.now() - changedAt)
    await pause()
  }
  stop()
  return { reading, hold, seen, stored }
}

await openPreferences()
Object.assign(window, { fill, measure })

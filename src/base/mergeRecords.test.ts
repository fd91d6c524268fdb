/*
 * Plays three phones that edit and merge one record at random, then checks that their states come
 * to the same content in whatever order they meet. A fixed seed makes a failure repeatable, and
 * one counter dates the edits of all phones. Another test guards the speed of merging fields with
 * very many parts.
 */
import { expect, test } from 'vitest'
import { type KnownState, mergeRecords } from './mergeRecords'

/** The same numbers in every run. */
let seed = 1
const below = (limit: number) => {
  // The product stays below 2^53, so the remainder is exact.
  seed = (seed * 48271) % 2147483647
  return seed % limit
}
const pick = <T>(from: readonly T[]) => from[below(from.length)]!

const fields = ['title', 'style.color', 'style.icon', 'photos.a.jpg', 'photos.b.jpg', 'deletedAt']
let time = 0

/** What a phone makes of the record, knowing this state of it. */
function edited({ record, edits, knownAtDeletion }: KnownState): KnownState {
  // A deleted record can only be restored, as `mergeRecords` relies on nobody editing it
  // meanwhile.
  const field = record.deletedAt ? 'deletedAt' : pick(fields)
  // Cuts at the first dot only: "photos.a.jpg" gives "photos" and "a.jpg".
  const [name = '', part] = field.split(/\.(.*)/)
  const before = record[name]
  // No two edits share a time; on a tie each side would keep its own value.
  time++
  const whole = () => {
    if (name === 'deletedAt') return before ? null : time
    if (part === undefined) return time
    if (!Array.isArray(before)) return { ...(before as object), [part]: time }
    return before.includes(part) ? before.filter(entry => entry !== part) : [...before, part]
  }
  // Deleted at 5 and restored at 6, the record keeps the edits known at 5, so the restoring counts
  // as unknown to the deletion and wins.
  return {
    record: { ...record, [name]: whole() },
    edits: { ...edits, [field]: time },
    knownAtDeletion: record.deletedAt ? edits : knownAtDeletion,
  }
}

/** Lists may have their entries in another order, and of two deletions either may tell its time. */
const contentOf = ({ record }: KnownState) => ({
  ...record,
  photos: [...(record.photos as string[])].sort(),
  deletedAt: Boolean(record.deletedAt),
})

test('a field of many parts takes no longer for each', () => {
  const parts = Array.from({ length: 20_000 }, (_, i) => `${i}`)
  // All parts are dated later in the second state, so each of the 20,000 is taken over; copying
  // the whole field for each would mean 400 million entries.
  const state = (time: number, value: unknown): KnownState => ({
    record: { style: value },
    edits: Object.fromEntries(parts.map(part => [`style.${part}`, time])),
  })
  const begun = performance.now()
  for (const value of [parts, Object.fromEntries(parts.map(part => [part, 1]))])
    expect(mergeRecords(state(1, value), state(2, value)).record.style).toEqual(value)
  expect(performance.now() - begun).toBeLessThan(5000)
})

test('whatever the order in which states meet, and however often, they come to the same', () => {
  for (let round = 0; round < 3000; round++) {
    const first: KnownState = { record: { title: 0, style: {}, photos: [], deletedAt: null }, edits: {} }
    const states = [first, first, first]
    for (let step = 0; step < 12; step++) {
      const phone = below(3)
      // Two steps in three edit; the others merge with a random state, perhaps the phone's own.
      states[phone] = below(3) ? edited(states[phone]!) : mergeRecords(states[phone]!, pick(states))
    }
    const meet = (order: readonly number[]) =>
      contentOf(order.map(phone => states[phone]!).reduce(mergeRecords))
    const expected = meet([0, 1, 2])
    for (const order of [
      [2, 1, 0],
      [1, 0, 2, 1],
      [0, 2, 0, 2, 1],
      [2, 2, 0, 1],
    ]) {
      expect(meet(order)).toEqual(expected)
    }
  }
})

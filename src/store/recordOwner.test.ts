/*
 * Checks that the copy of the owners in the database makes up for lost preferences. Each start
 * loads the modules anew with empty preferences, while the fake database is global and keeps its
 * content. `findOwners` has to finish before the owner is asked for, as it brings the copy back.
 */
import 'fake-indexeddb/auto'
import { expect, test, vi } from 'vitest'
import { memoryStorage } from './storage'

/** The app's next start, with the database and none of the preferences. */
async function startAnew() {
  vi.resetModules()
  const [{ openPreferences }, owner] = await Promise.all([import('./preferences'), import('./recordOwner')])
  await openPreferences(memoryStorage())
  return owner
}

test('a phone that has lost its preferences still knows whose records it has', async () => {
  const before = await startAnew()
  before.handRecordsTo('li')
  await before.findOwners()
  before.handRecordsTo('wang')

  // The copy that names 'wang' is written in the background with nothing to await, so new starts
  // are tried until one finds it.
  const after = await vi.waitFor(async () => {
    const next = await startAnew()
    await next.findOwners()
    expect(next.recordOwner()).toBe('wang')
    return next
  })
  after.handRecordsTo('zhao')
  // Restoring the owners begins a guest who still sees the records of 'wang'. As 'zhao' is another
  // account, a hand-over is noted.
  const guests = expect.objectContaining({ owner: 'wang', to: 'zhao' })
  expect([after.recordOwner(), after.handOvers()], 'what was made until then').toEqual(['zhao', [guests]])
  after.handRecordsTo('li')
  expect(after.recordOwner(), 'the first account').toBe('')
})

test('a phone so full that it opens no records at the start knows whose they are once there is room', async () => {
  const before = await startAnew()
  before.handRecordsTo('li')
  before.handRecordsTo('wang')
  await before.findOwners()
  const after = await startAnew()
  // Only one opening fails. The first `findOwners` then forgets its promise, so the second tries
  // again.
  vi.spyOn(indexedDB, 'open').mockImplementationOnce(() => {
    throw new DOMException('Internal error opening backing store', 'UnknownError')
  })
  await after.findOwners()
  await after.findOwners()
  expect(after.recordOwner()).toBe('wang')
})

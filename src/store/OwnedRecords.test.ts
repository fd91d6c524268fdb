/*
 * Lets a change of a record overtake a refresh that is reading the same row, and checks that the
 * change wins.
 */
import 'fake-indexeddb/auto'
import { expect, test, vi } from 'vitest'
import { record, text } from '../base/readers'
import { openPreferences } from './preferences'
import { RecordList } from './RecordList'
import { memoryStorage } from './storage'

test('what was moved to an account never replaces a change that is still on its way', async () => {
  await openPreferences(memoryStorage())
  const markers = new RecordList('markers', { read: record({ id: text, name: text }) })
  await markers.put({ id: 'a', name: 'as it was moved' })
  let change: Promise<void> | undefined
  const { get } = IDBObjectStore.prototype
  // The user is quicker than the answer.
  vi.spyOn(IDBObjectStore.prototype, 'get').mockImplementationOnce(function (this: IDBObjectStore, key) {
    // The row is asked for before the change is made, so the answer still carries the old name. By
    // then the id has an unconfirmed write, for which refresh drops what it has read.
    const answer = get.call(this, key)
    change = markers.put({ id: 'a', name: 'as it was changed' })
    return answer
  })
  await markers.own.refresh('a')
  await change
  expect(markers.get('a')?.name).toBe('as it was changed')
})

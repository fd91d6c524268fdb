/*
 * Checks that a `RecordStore` keeps a list for each account and loses no change, with fresh
 * storage in memory before each test. One store serves all accounts: `handRecordsTo` decides whose
 * items it shows.
 */
import { beforeEach, expect, test } from 'vitest'
import { record, text } from '../common/values'
import { openPreferences } from './preferences'
import { handRecordsTo, RecordStore } from './recordStore'
import { memoryStorage } from './storage'

const markers = new RecordStore('markers', record({ name: text }))
const add = (name: string) => markers.change(items => [...items, { name }])
const names = () => markers.items.map(({ name }) => name)

let storage: ReturnType<typeof memoryStorage>
beforeEach(async () => {
  storage = memoryStorage()
  await openPreferences(storage)
})

test('accounts never mix, and each finds its own records again', async () => {
  void add('before any login')
  handRecordsTo('li')
  void add('of li')
  // 'li' is the first account to sign in and so takes over what was made before.
  expect(names()).toEqual(['before any login', 'of li'])
  handRecordsTo('wang')
  expect(names()).toEqual([])
  void add('of wang')
  handRecordsTo('li')
  expect(names()).toEqual(['before any login', 'of li'])
  handRecordsTo('wang')
  await add('more')
  await openPreferences(memoryStorage(Object.fromEntries(storage.texts)))
  expect(names()).toEqual(['of wang', 'more'])
})

test('changes at the same time all survive; an unreadable list is put aside', async () => {
  await openPreferences(memoryStorage({ markers: 'damaged' }))
  // None waits for the one before. Each change must build on the latest items; had all three
  // started from the empty list, only one name would be left.
  await Promise.all(['a', 'b', 'c'].map(add))
  expect(names()).toEqual(['a', 'b', 'c'])
})

/*
 * Checks how preferences read, keep and write their texts, with storage in memory. The three
 * preferences are made once, before any storage is open, which works because they look up their
 * text at each `get`. Each test has to call `openPreferences` first, which also replaces the texts
 * that the test before has left.
 */
import { autorun } from 'mobx'
import { describe, expect, test } from 'vitest'
import { listOf, number, record, text, yesNo } from '../base/readers'
import { openPreferences, preference } from './preferences'
import { memoryStorage } from './storage'

const words = preference('words', listOf(text), [])
const agreed = preference('agreed', yesNo, false)
const place = preference('place', record({ lat: number }))

describe('preferences', () => {
  test('come back after a restart, with what is missing as its fallback', async () => {
    const storage = memoryStorage()
    await openPreferences(storage)
    expect([words.get(), agreed.get(), place.get()]).toEqual([[], false, undefined])
    await Promise.all([words.set(['鲈鱼']), agreed.set(true), place.set({ lat: 24.5 })])
    // A new storage with a copy of the written texts stands for the restart, so the values can
    // only come from what was stored.
    await openPreferences(memoryStorage(Object.fromEntries(storage.texts)))
    expect([words.get(), agreed.get(), place.get()]).toEqual([['鲈鱼'], true, { lat: 24.5 }])
  })

  test('a foreign or broken value counts as missing', async () => {
    // An object instead of a list, JSON that is cut short, and a list instead of a yes or no: none
    // passes its reader.
    const storage = memoryStorage({ words: '{"v":2,"list":["a"]}', place: '{"lat":', agreed: '[]' })
    await openPreferences(storage)
    expect([words.get(), agreed.get(), place.get()]).toEqual([[], false, undefined])
    expect(storage.texts.get('words')).toBe('{"v":2,"list":["a"]}')
  })

  test('a change reaches whoever watches, also when the phone cannot keep it', async () => {
    const full = { ...memoryStorage(), write: () => Promise.reject(new Error('disk full')) }
    await openPreferences(full)
    const seen: boolean[] = []
    const stop = autorun(() => seen.push(agreed.get()))
    // The value in memory changes before the write is tried, so a failed write shows only as
    // `false` and watchers still get `true`.
    await expect(agreed.set(true)).resolves.toBe(false)
    stop()
    expect(seen).toEqual([false, true])
  })

  test('writes arrive in the order of the changes', async () => {
    const storage = memoryStorage()
    const slowFirst = {
      ...storage,
      write: async (key: string, value: string) => {
        // The first write takes 20 ms, the second next to nothing. Without a queue "second" would
        // be stored first and then be overwritten by "first".
        await new Promise(done => setTimeout(done, value.includes('first') ? 20 : 0))
        await storage.write(key, value)
      },
    }
    await openPreferences(slowFirst)
    await Promise.all([words.set(['first']), words.set(['second'])])
    expect(storage.texts.get('words')).toBe('["second"]')
  })
})

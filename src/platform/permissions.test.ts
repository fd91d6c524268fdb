/*
 * Checks how a browser's yes to location outlasts the run, with preferences kept in a map and
 * `navigator` stubbed. Each case goes through a refusal, then a yes, then a later run that is told
 * `prompt` again.
 */
import { expect, test, vi } from 'vitest'
import { permissionStatus, requestPermission } from './permissions'

const kept = vi.hoisted(() => new Map<string, string>())
vi.mock('@capacitor/preferences', () => ({
  Preferences: {
    get: async ({ key }: { key: string }) => ({ value: kept.get(key) ?? null }),
    set: async ({ key, value }: { key: string; value: string }) => void kept.set(key, value),
    remove: async ({ key }: { key: string }) => void kept.delete(key),
  },
}))

test.each([
  ['Safari, which never tells', 'prompt', 'granted'],
  ['one that will ask again, as it was allowed once', 'granted', 'denied'],
])('a browser may measure once its user says so, and later: %s', async (_, told, nextRun) => {
  kept.clear()
  let answer: { code: number } | undefined = { code: 1 }
  let state = 'prompt'
  vi.stubGlobal('navigator', {
    permissions: { query: async () => ({ state }) },
    geolocation: {
      getCurrentPosition: (located: () => void, failed: (fault: object) => void) => {
        if (answer) return failed(answer)
        state = told
        located()
      },
    },
  })
  expect(await permissionStatus('location')).toBe('denied')
  expect(await requestPermission('location')).toBe('denied')
  answer = undefined
  expect(await requestPermission('location')).toBe('granted')
  // A yes was kept only where the browser still told `prompt` after allowing, so the first case
  // now gives `granted` and the second `denied`. `exactLocation` reads the same key as `location`
  // here.
  state = 'prompt'
  expect(await permissionStatus('exactLocation')).toBe(nextRun)
})

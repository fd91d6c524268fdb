/*
 * Runs simulated browser windows in one process to check which of them holds the app. Each gets a
 * fresh copy of the module under test and a page of its own, while one map serves as the storage
 * they share. Events are delivered by hand, and the globals are switched to a window before its
 * listeners run.
 */
import { afterEach, expect, test, vi } from 'vitest'

afterEach(() => vi.unstubAllGlobals())

/** Windows of one browser, of which the user sees one. */
async function openWindow(stored: Map<string, string>, hidden = false) {
  // Without this the second import would give the same module, and both windows would share its
  // `own` number.
  vi.resetModules()
  const listeners = new Map<string, (event: Event) => void>()
  const listen = {
    addEventListener: (type: string, run: () => void) => void listeners.set(type, run),
    removeEventListener: (type: string) => void listeners.delete(type),
  }
  const storage = {
    getItem: (key: string) => stored.get(key) ?? null,
    setItem: (key: string, text: string) => void stored.set(key, text),
  }
  const own = new Map<string, string>()
  const page = { hidden, ...listen }
  /** Only one window's code runs at a time. */
  const enter = () => {
    vi.stubGlobal('window', globalThis)
    vi.stubGlobal('top', globalThis)
    vi.stubGlobal('localStorage', storage)
    vi.stubGlobal('sessionStorage', {
      ...storage,
      setItem: (key: string, text: string) => own.set(key, text),
    })
    vi.stubGlobal('document', page)
    vi.stubGlobal('addEventListener', listen.addEventListener)
  }
  enter()
  const leave = vi.fn()
  const { takeApp, hasApp } = await import('./oneWindow')
  // Not awaited, as a hidden window's promise is still pending. It is handed out within an object,
  // since an async function would wait for a bare one.
  const taken = takeApp(leave)
  const hear = (type: string, isHidden = page.hidden) => {
    enter()
    page.hidden = isHidden
    listeners.get(type)?.(new Event(type))
  }
  return { taken, hasApp, leave, hear, own }
}

test('the window that the user looks at has the app, and one that was opened behind it waits', async () => {
  const stored = new Map<string, string>()
  const first = await openWindow(stored)
  await first.taken
  const behind = await openWindow(stored, true)
  expect(first.hasApp()).toBe(true)
  behind.hear('visibilitychange', false)
  await behind.taken
  expect([first.hasApp(), behind.hasApp()]).toEqual([false, true])

  // Hidden, the first window leaves without noting that it stands beside the app; in sight it
  // would write that note.
  first.hear('storage', true)
  expect([first.leave.mock.calls.length, first.own.size]).toEqual([1, 0])
})

test('of two windows in sight the one that was left doesn’t take the app back by itself', async () => {
  const stored = new Map<string, string>()
  const first = await openWindow(stored)
  await first.taken
  await (await openWindow(stored)).taken
  first.hear('storage')
  expect([first.leave.mock.calls.length, first.own.size]).toEqual([1, 1])
})

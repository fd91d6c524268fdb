/*
 * Drives the shared `pageStack` and checks which page is on top and what the opener's promise
 * resolves to. Every path leads to the same handle, so the tests tell routed pages apart by path,
 * and `agreed` decides whether the guard answers with '/privacy' instead.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { PageHandle } from './page'
import { pageStack, push, pushRoute, type RouteTable } from './stack'

const place = new PageHandle<{ id: string }>(async () => () => null).returns<string>()
const routes: RouteTable = {
  guard: path => (agreed ? path : '/privacy'),
  resolve: path => ({ name: path, handle: place as never, props: {} }),
}
let agreed = true

beforeEach(() => {
  // The guard runs as soon as `replaceAll` is called, so `agreed` and the routes must be set
  // before it.
  agreed = true
  pageStack.setRoutes(routes)
  pageStack.replaceAll('/main')
})

test('a closed page hands its result back, ends what it started, and the one below learns of it', async () => {
  const below = vi.fn()
  pageStack.top?.life.onShownAgain(below)
  const result = push(place, { id: '7' })
  const { life } = pageStack.top!
  life.close('收藏')
  // No open page has this key any more, so the call returns early and `below` isn't told twice.
  life.close('twice')
  await expect(result).resolves.toBe('收藏')
  expect(life.signal.aborted).toBe(true)
  expect(below).toHaveBeenCalledOnce()
  expect(pageStack.path).toBe('/main')
})

test('the back key closes the top page and no other, but never the last', () => {
  void push(place, { id: '7' })
  pageStack.back()
  pageStack.back()
  expect(pageStack.path).toBe('/main')
  const asked = vi.fn(() => true)
  pageStack.top?.life.onBack(asked)
  pageStack.back()
  expect(asked).toHaveBeenCalledOnce()

  void pushRoute('/settings')
  void pushRoute('/about')
  const { life } = pageStack.top!
  // The handler closes '/about' itself yet returns false. `back` then sees that the top has
  // changed and stops; otherwise '/settings' would close too.
  life.onBack(() => {
    life.close()
    return false
  })
  pageStack.back()
  expect(pageStack.path).toBe('/settings')

  // One that asks first stays under its question.
  const ask = vi.fn()
  pageStack.top?.life.leaveBy(ask)
  pageStack.back()
  expect([ask.mock.calls.length, pageStack.path]).toEqual([1, '/settings'])
})

test('two taps on a button open its page once', async () => {
  const first = push(place, { id: '7' })
  await expect(push(place, { id: '7' })).resolves.toBeUndefined()
  expect(pageStack.pages.length).toBe(2)
  pageStack.top?.life.close('收藏')
  await expect(first).resolves.toBe('收藏')
})

test('going to a path ends all that was open; without the agreement it is the agreement', async () => {
  const waiting = push(place, { id: '7' })
  agreed = false
  pageStack.replaceAll('/settings')
  await expect(waiting).resolves.toBeUndefined()
  expect([pageStack.pages.length, pageStack.path]).toEqual([1, '/privacy'])
})

test('whoever is let through on the way goes on to the page that they asked for', async () => {
  agreed = false
  void pushRoute('/settings')
  pageStack.back()
  await Promise.resolve()
  expect(pageStack.path).toBe('/main')

  void pushRoute('/settings')
  // Must precede the close: `openPath` asks the guard again and would otherwise open '/privacy'
  // once more.
  agreed = true
  pageStack.top?.life.close(true)
  await vi.waitFor(() => expect(pageStack.path).toBe('/settings'))
})

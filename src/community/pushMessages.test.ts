/*
 * Checks what becomes of a pushed message and how the connection that brings it is kept open.
 * `handleMessage` is called directly with loose records, and the plugin's mock shows which
 * notifications come out. The connection test runs on fake time with a mocked push service,
 * following one line through failures, a logout and the next login.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { networkFailure } from '../net/errors'
import { isHidden } from '../platform/appState'
import { pushService } from '../sdks/push'
import { openPreferences } from '../store/preferences'
import { keepSecretsIn, memorySecrets } from '../store/secrets'
import { session } from '../store/session'
import { memoryStorage } from '../store/storage'
import { handleMessage, receivePushMessages } from './pushMessages'

/**
 * Mock factories are moved above the imports, so a plain constant would not exist yet when they
 * use it.
 */
const shown = vi.hoisted(() => vi.fn())
vi.mock('@capacitor/local-notifications', () => ({
  LocalNotifications: { schedule: shown, addListener: vi.fn() },
}))
vi.mock('./api', () => ({
  fetchUnreadMessageCount: async () => 1,
  findLastUnreadCount: async () => undefined,
}))
vi.mock('../platform/appState', () => ({ isHidden: vi.fn(), onAppState: () => () => {} }))
vi.mock('../sdks/push', () => ({ pushService: { receive: vi.fn() } }))
const receive = vi.mocked(pushService.receive)

beforeEach(async () => {
  keepSecretsIn(memorySecrets())
  await openPreferences(memoryStorage())
  // Hidden is the starting point because a message in the foreground makes no notification.
  vi.mocked(isHidden).mockReturnValue(true)
  shown.mockReset()
})
afterEach(() => {
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

// A payload replaces the message's own words altogether: in the third row the title is 'T', not
// 'A', and the missing content gets the default. A payload that is no readable JSON text gives no
// notification, even beside a good title.
test.each([
  [{ title: 'A', content: 'B' }, ['A', 'B']],
  [{}, ['系统消息', '您有新消息']],
  [{ title: 'A', payload: '{"title":"T"}' }, ['T', '您有新消息']],
  [{ title: 'A', payload: 'broken' }, undefined],
  [{ title: 'A', payload: { title: 'T' } }, undefined],
])('in the background %j becomes the notification %j', async (message, words) => {
  await handleMessage(message)
  const notifications = shown.mock.calls.map(([{ notifications }]) => notifications[0])
  expect(notifications.map(({ title, body }) => [title, body])).toEqual(words ? [words] : [])
})

test('two messages within a second are two notifications, and none shows over the app itself', async () => {
  for (const _ of [1, 2]) await handleMessage({})
  expect(new Set(shown.mock.calls.map(([{ notifications }]) => notifications[0].id)).size).toBe(2)
  vi.mocked(isHidden).mockReturnValue(false)
  await handleMessage({})
  expect(shown).toHaveBeenCalledTimes(2)
})

test('a lost line opens again after pauses that grow, and ends with its login', async () => {
  vi.useFakeTimers()
  vi.stubGlobal('addEventListener', vi.fn())
  vi.stubGlobal('removeEventListener', vi.fn())
  const life = new AbortController()
  // Aborting `life` at the end makes a pending wait reject. The catch turns that into a normal
  // end, so `running` can be awaited.
  const running = receivePushMessages(life.signal).catch(() => undefined)
  expect(receive).not.toHaveBeenCalled()
  receive.mockRejectedValue(networkFailure())
  await session.saveLoginResult({ token: 'li', id: '1' })
  const calls: number[] = []
  for (let seconds = 0; seconds < 25; seconds++) {
    await vi.advanceTimersByTimeAsync(1000)
    calls.push(receive.mock.calls.length)
  }
  // Entry n is the number of attempts after n + 1 seconds: one after 2 seconds, two after 5, three
  // after 11 and four after 25.
  expect([calls[1], calls[4], calls[10], calls[24]]).toEqual([1, 2, 3, 4])

  // From here a line stays open until its signal is aborted, as a working connection would.
  receive.mockImplementation(
    (_, __, signal) => new Promise((_, fail) => signal.addEventListener('abort', fail)),
  )
  // Long enough for the current pause to run out, so that the next attempt gets the line that
  // holds.
  await vi.advanceTimersByTimeAsync(30_000)
  const [token, , signal] = receive.mock.lastCall!
  expect([token, signal.aborted]).toEqual(['li', false])
  await session.logout()
  expect(signal.aborted).toBe(true)
  await session.saveLoginResult({ token: 'wang', id: '2' })
  await vi.advanceTimersByTimeAsync(0)
  expect(receive.mock.lastCall![0]).toBe('wang')
  // The loop would otherwise wait for the next login for ever.
  life.abort()
  await running
})

/*
 * Checks how messages are read from loose data and which ticket they lead to, then how the list
 * and the unread count stay in step. The api is mocked, while session, preferences and the unread
 * store are the real ones. That store is shared by the tests, so each one starts with fresh
 * storage and a new login. The harder cases are about order: double taps, refusals, late answers
 * and a change of login.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { PageLife } from '../../common/PageLife'
import { popups } from '../../common/popups/toast'
import { pushRoute } from '../../navigation/stack'
import { ApiException } from '../../net/errors'
import { openPreferences } from '../../store/preferences'
import { keepSecretsIn, memorySecrets } from '../../store/secrets'
import { session } from '../../store/session'
import { memoryStorage } from '../../store/storage'
import { fetchMessagePage, fetchUnreadMessageCount, findLastUnreadCount, markMessageRead } from '../api'
import { MessageCenterModel } from './MessageCenterModel'
import { readMessage, readMessagePage, ticketIdOf } from './messageItem'
import { unreadMessages } from './unreadMessages'

vi.mock('../api')
vi.mock('../../navigation/stack', () => ({ pushRoute: vi.fn() }))
// Gives back an empty function because the model passes the result to `life.onEnd`, which needs
// something to run.
vi.mock('../../platform/appState', () => ({ onAppState: () => () => {} }))
const mark = vi.mocked(markMessageRead)

// The rows follow the order in which `ticketIdOf` looks: route, address, payload. Ids come out as
// trimmed text, so ' 88 ' gives '88' and the number 123 gives '123'. In the last row both address
// and payload hold a number, but neither counts, as nothing marks the message as being about a
// ticket.
test.each([
  ['its route', { businessType: 14, messageRoute: { params: { id: ' 88 ' } } }, '88'],
  [
    'the number in its route',
    { messageRoute: { routeName: 'TicketDetail', params: { id: 123, x: null } } },
    '123',
  ],
  ['its address', { businessType: 3, url: 'https://x.cn/pages/ticket/detail?from=a&id=7#top' }, '7'],
  ['its payload', { businessType: '14', payload: '123', messageRoute: 'odd' }, '123'],
  ['nothing, with letters in its payload', { businessType: 14, payload: '12a3' }, undefined],
  [
    'nothing, as it is about something else',
    { businessType: 3, payload: '123', url: '/fish?id=5' },
    undefined,
  ],
])('a message leads to the ticket of %s', (_, fields, ticketId) => {
  expect(ticketIdOf(readMessage({ id: 1, ...fields })!)).toBe(ticketId)
})

test('an odd entry is skipped, and a page without its figures is the only one', () => {
  const page = readMessagePage({ records: ['odd', { id: 1 }, { id: '2', status: 1 }] })
  expect(page).toMatchObject({ items: [{ id: '1', title: '系统消息' }, { id: '2' }], pages: 1 })
})

// Neither message has a status, which reads as 0, so both start unread and match the count of 2.
// Each answer gets its own array, so that a change to one list does not reach the next.
beforeEach(async () => {
  keepSecretsIn(memorySecrets())
  await openPreferences(memoryStorage())
  const items = [1, 2].map(id => readMessage({ id, businessType: 14, payload: '5' })!)
  vi.mocked(fetchMessagePage).mockImplementation(async () => ({ items: [...items], pages: 1, total: 2 }))
  vi.mocked(fetchUnreadMessageCount).mockResolvedValue(2)
  vi.mocked(findLastUnreadCount).mockResolvedValue(undefined)
  mark.mockReset().mockResolvedValue(undefined)
  await session.saveLoginResult({ token: 'token', id: '7' })
})

/**
 * The constructor starts both requests without waiting. A test that acted before they were
 * answered would find an empty list or a count from before.
 */
async function openCenter() {
  const model = new MessageCenterModel(new PageLife())
  await vi.waitFor(() => expect([model.messages.items.length, unreadMessages.count]).toEqual([2, 2]))
  return model
}
const statuses = (model: MessageCenterModel) => model.messages.items.map(({ status }) => status)

test('a message that is tapped twice counts as read once, and opens its ticket although marking it failed', async () => {
  const model = await openCenter()
  const [first, second] = model.messages.items
  model.openMessage(first!)
  // `first` is still the old object with status 0, so this tap sends a request too. Only the check
  // after the answer keeps the count at 1.
  model.openMessage(first!)
  await vi.waitFor(() => expect(statuses(model)).toEqual([1, 0]))
  expect(unreadMessages.count).toBe(1)
  mark.mockRejectedValueOnce(new ApiException('', 500))
  model.openMessage(second!)
  expect(pushRoute).toHaveBeenLastCalledWith('/ticket/detail?id=5')
  await Promise.resolve()
  expect([statuses(model), unreadMessages.count]).toEqual([[1, 0], 1])
})

test('"全部已读" that the server refuses changes nothing', async () => {
  const model = await openCenter()
  mark.mockRejectedValueOnce(new ApiException('系统繁忙，请稍后', 500))
  await model.markAllRead()
  expect([statuses(model), unreadMessages.count, popups.toast?.text]).toEqual([[0, 0], 2, '系统繁忙，请稍后'])
  await model.markAllRead()
  expect([statuses(model), unreadMessages.count, popups.toast?.text]).toEqual([[1, 1], 0, '已全部标记为已读'])
})

test('an answer from before "全部已读" undoes nothing', async () => {
  const model = await openCenter()
  const old = await fetchMessagePage(1, new AbortController().signal)
  let answer = (_: typeof old) => {}
  // The next request hangs until `answer` is called, so the test decides that the old page arrives
  // after the marking.
  vi.mocked(fetchMessagePage).mockReturnValueOnce(new Promise(resolve => (answer = resolve)))
  const refreshed = model.messages.renew()
  const read = { ...old, items: old.items.map(item => ({ ...item, status: 1 })) }
  vi.mocked(fetchMessagePage).mockResolvedValue(read)
  await model.markAllRead()
  answer(old)
  await refreshed
  expect(statuses(model)).toEqual([1, 1])
})

// The message model does not listen to the login, so the second 2 comes from the store itself,
// which forgets its number and asks again when the user changes.
test('the number of unread messages ends with the login, and is there again with the next one', async () => {
  await openCenter()
  await session.logout()
  expect(unreadMessages.count).toBe(0)
  await session.saveLoginResult({ token: 'another', id: '7' })
  await vi.waitFor(() => expect(unreadMessages.count).toBe(2))
})

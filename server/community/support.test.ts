/*
 * Plays users, staff and phones against one running test server to check tickets, the messages
 * about them and the push line. Ordinary calls go through a `Caller`; the push tests need a real
 * port or `inject`, because that answer stays open. Rows stay from one test to the next, so a test
 * that counts uses a user of its own or subtracts what was there before.
 */
import { afterAll, expect, onTestFinished, test, vi } from 'vitest'
import { type Caller, startTestServer } from '../server.testing'

const server = await startTestServer()
/**
 * Port 0 lets the system choose a free one, so the number can be read only after `listen` is done.
 */
const { address, port } = await server.app
  .listen({ port: 0, host: '127.0.0.1' })
  .then(() => server.app.server.address() as { address: string; port: number })
afterAll(() => server.close())

const [historian, author, stranger] = [server.angler(10001), server.angler(10002), server.angler(10003)]
/**
 * Needs a test server that starts with at least one member of staff.
 */
const staff = server.angler(server.tickets.staff()[0]!)

/**
 * A `pid` of 0 opens a new ticket; `fields` come last and may override it to make a reply.
 */
const save = (who: Caller, fields: object) =>
  who.post('/v1/ticket/saveTicket', { pid: 0, urls: '', videos: '', ...fields })
const detail = (who: Caller, id: number) => who.get('/v1/ticket/getTicketDetail', { id })
const unread = async (who: Caller) => (await who.get('/v1/users/unreadMessageListNum')).data.status0
/**
 * Saving returns no id, so it is looked up here. Replies share the table and are left out by their
 * `parent_id`.
 */
const newestOf = (userId: number) =>
  server.database.get<{ id: number }>(
    'SELECT max(id) AS id FROM tickets WHERE user_id = ? AND parent_id IS NULL',
    userId,
  )!.id

test('only its author and the staff read a ticket and reply to it', async () => {
  expect(await save(author, { content: ' ' })).toMatchObject({ code: 500, msg: '请填写问题描述' })
  // Only the first address survives, shortened to "/files/a1.jpg", as the detail below shows.
  const urls = 'https://x/files/a1.jpg,https://elsewhere/spy.gif'
  // The phone sends it again when the answer was lost.
  for (const content of ['打不', '打不开', '打不开'])
    expect((await save(author, { content, urls, draftId: 'a' })).code).toBe(100)
  const id = newestOf(10002)
  // The three saves share one `draftId`: the second replaces the words of the first, the third
  // changes nothing, and one row remains.
  expect(server.database.all('SELECT id FROM tickets WHERE user_id = 10002')).toEqual([{ id }])
  // Not even an administrator who is none of the staff.
  for (const other of [stranger, historian]) {
    expect((await detail(other, id)).code).toBe(404)
    expect(await save(other, { pid: id, content: '我也是' })).toMatchObject({ code: 500, msg: '工单不存在' })
  }
  expect((await detail(server.guest, id)).code).toBe(401)
  await save(staff, { pid: id, content: '哪个页面？' })
  await save(author, { pid: String(id), content: '', urls })
  await save(author, { pid: String(id), content: '', urls: '/files/b2.jpg' })
  const { data } = await detail(author, id)
  // The staff's answer has moved the status from 0 to 1, and the author's later replies leave it
  // there.
  expect(data).toMatchObject({ id, status: 1, content: '打不开', usersAdmin: 0, picList: ['/files/a1.jpg'] })
  expect(data.subList).toMatchObject([
    { content: '哪个页面？', usersAdmin: 1, usersNickName: '客服小海' },
    { content: '', picList: ['/files/a1.jpg'] },
    { content: '', picList: ['/files/b2.jpg'] },
  ])
  // A reply is no ticket of its own.
  expect((await detail(author, data.subList[1].id)).code).toBe(404)
})

test('the staff may have questions, too, and a photo alone is news', async () => {
  server.tickets.employ(10009)
  const secretary = server.angler(10009)
  const news = async (who: Caller) => (await who.get('/v1/users/pageMessage')).data.records[0]
  // Members of staff hear of each other's tickets but not of their own, so the news goes to
  // `staff`.
  await save(secretary, { content: '怎么改名字？' })
  expect(await news(staff)).toMatchObject({ title: '收到新工单', content: '怎么改名字？' })
  await save(staff, { pid: newestOf(10009), urls: '/files/a1.jpg' })
  expect(await news(secretary)).toMatchObject({ title: '工单有新回复', content: '发来了图片' })
  // Otherwise this user would go on receiving the tickets of the later tests.
  server.tickets.dismiss(10009)
})

test('an answer becomes a message of the author, who reads one or all', async () => {
  await save(stranger, { content: '登录不了' })
  const id = newestOf(10003)
  for (const content of ['一', '二', '三']) await save(staff, { pid: id, content })
  const { data } = await stranger.get('/v1/users/pageMessage', { currentPage: 1, messageType: 0 })
  expect(data).toMatchObject({ current: 1, pages: 1, total: 3 })
  const [newest] = data.records
  expect(newest).toMatchObject({ content: '三', status: 0, businessType: 14 })
  expect(newest.messageRoute).toEqual({ routeName: 'TicketDetail', params: { id: String(id) } })
  // Neither somebody else's message nor an id that is no number marks anything as read, so all 3
  // stay unread.
  await author.get('/v1/users/readMessage', { id: newest.id })
  await stranger.get('/v1/users/readMessage', { id: 'x' })
  expect(await unread(stranger)).toBe(3)
  await stranger.get('/v1/users/readMessage', { id: newest.id })
  expect(await unread(stranger)).toBe(2)
  // An empty id stands for all messages at once.
  await stranger.get('/v1/users/readMessage', { id: '' })
  expect(await unread(stranger)).toBe(0)
})

test('the line of messages belongs to a login, brings what came before it, and ends with it', async () => {
  const push = (token: string) => fetch(`http://${address}:${port}/push`, { headers: { 'x-token': token } })
  expect((await push('')).status).toBe(401)
  const phone = server.angler(10004)
  await save(phone, { content: '没有声音' })
  const id = newestOf(10004)
  await save(staff, { pid: id, content: '第一句' })
  const reader = (await push(phone.token)).body!.pipeThrough(new TextDecoderStream()).getReader()
  let received = ''
  // Keeps what was read across calls, since one chunk may hold half a message or more than one.
  const until = async (words: string) => {
    while (!received.includes(words)) received += (await reader.read()).value
  }
  // This was written before the line was open, so it arrives through the delivery on connecting.
  await until('第一句')
  await save(staff, { pid: id, content: '第二句' })
  await until('第二句')
  // `trim` removes the empty line that opens every stream; it would not parse as JSON.
  expect(
    received
      .trim()
      .split('\n')
      .map(line => JSON.parse(line)),
  ).toEqual([
    { title: '工单有新回复', content: '第一句' },
    { title: '工单有新回复', content: '第二句' },
  ])
  // The server isn't told of this. It notices at the next delivery, ends the stream instead of
  // writing, and the reader gets `done` without the third message.
  server.database.run('DELETE FROM sessions WHERE user_id = 10004')
  await save(staff, { pid: id, content: '第三句' })
  expect((await reader.read()).done).toBe(true)
})

test('the line wakes a phone as seldom as it asks for, and often enough for older apps', async () => {
  // Only intervals are faked, so that `fetch` and its streams go on in real time.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval'] })
  onTestFinished(() => void vi.useRealTimers())
  const { token } = server.angler(10006)
  const open = async (asked: string) => {
    const headers = { 'x-token': token }
    const { body } = await fetch(`http://${address}:${port}/push${asked}`, { headers })
    const signs: number[] = []
    const listener = new WritableStream({ write: (bytes: Uint8Array) => void signs.push(...bytes) })
    void body!.pipeTo(listener).catch(() => undefined)
    // A sign of life is a single byte, so the length counts the signs; the first comes on opening.
    await vi.waitFor(() => expect(signs).toHaveLength(1))
    return signs
  }
  const [older, present] = [await open(''), await open('?pulse=240')]
  // At 70 seconds the usual pulse of 25 has beaten at 25 and 50, which makes 3 signs with the
  // first. A pulse of 240 has not beaten yet; it does after another 170 seconds.
  vi.advanceTimersByTime(70_000)
  await vi.waitFor(() => expect(older).toHaveLength(3))
  expect(present).toHaveLength(1)
  vi.advanceTimersByTime(170_000)
  await vi.waitFor(() => expect(present).toHaveLength(2))
})

test('of the lines that one user opens at once only a few stay', async () => {
  const headers = { 'x-token': server.angler(10007).token }
  let ended = 0
  // `inject` resolves only when an answer has ended. With 10 lines kept for a user, 30 of the 40
  // end.
  for (let i = 0; i < 40; i++) void server.app.inject({ url: '/push', headers }).then(() => ended++)
  await vi.waitFor(() => expect(ended).toBe(30))
})

test('whoever leaves takes his tickets and messages along, and a dismissed member of the staff keeps none', async () => {
  const [leaving, secretary] = [server.angler(10005), server.angler(10008)]
  const allHeard = async () => (await secretary.get('/v1/users/pageMessage')).data.total
  server.tickets.employ(10008)
  // Employing already brings messages about tickets that earlier tests left unanswered, so the
  // counts below start from here.
  const waited = await allHeard()
  const heard = async () => (await allHeard()) - waited
  await save(leaving, { content: '再见，我的电话是13900000001' })
  const id = newestOf(10005)
  await save(staff, { pid: id, content: '再见' })
  expect(await heard()).toBe(1)
  await leaving.get('/v1/users/destroyAccount')
  // The ticket went with the account, and the message that quoted it had to go from the
  // secretary's list, too.
  expect(await heard()).toBe(0)
  await save(author, { content: '我的电话是13900000002' })
  await save(secretary, { content: '我自己的工单' })
  await save(staff, { pid: newestOf(10008), content: '好的' })
  // One for the author's ticket and one for the answer to the secretary's own; writing that ticket
  // brought its writer no message.
  expect(await heard()).toBe(2)
  server.tickets.dismiss(10008)
  // Only the answer to the own ticket stays, as its author may still open that one.
  expect(await allHeard()).toBe(1)
  // Finds the ticket itself, the replies below it and whatever messages the user still had.
  const left =
    'SELECT id FROM tickets WHERE ? IN (id, parent_id) UNION SELECT id FROM messages WHERE user_id = 10005'
  expect(server.database.all(left, id)).toEqual([])
})

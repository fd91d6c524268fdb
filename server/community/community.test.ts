/*
 * Sends requests as guests, members and staff to a test server and checks what the community
 * routes answer and store. Three tests share one server with the sample world. The one about a
 * newly named staff starts its own without it, as nobody may be employed there at first.
 */
import { afterAll, expect, onTestFinished, test } from 'vitest'
import { type Caller, startTestServer } from '../server.testing'

interface Titled {
  title: string
  content: string
}

const server = await startTestServer()
afterAll(() => server.close())
const report = {
  type: 7,
  title: '演武大桥',
  note: '停车场已关闭',
  sid: '8001',
  options: '信息有误',
  picList: 'a,b',
}

test('whoever finds a mistake can tell the staff, with a word about it', async () => {
  expect(await server.guest.post('/v1/report', { ...report, note: ' ' })).toMatchObject({ msg: '请填写说明' })
  // The phone sends it again when the first answer was lost.
  for (const caller of [server.guest, server.angler(10002)])
    for (const note of ['停车场', report.note])
      expect((await caller.post('/v1/report', { ...report, note, draftId: 'a', secret: 'x' })).code).toBe(100)
  // Four posts leave two tickets: with the same draftId, the second post of a sender replaces the
  // first, while the guest, who counts as user 0, and user 10002 keep one each. The text has only
  // the fields that readCorrection picks, so secret is not in it.
  const content = '地点纠错：演武大桥（8001）\n信息有误\n停车场已关闭'
  const sql = 'SELECT user_id AS userId, content FROM tickets WHERE is_correction = 1'
  expect(server.database.all(sql)).toEqual([0, 10002].map(userId => ({ userId, content })))
})

test('a staff that is named hears of all that has waited', async () => {
  const club = await startTestServer({ sampleWorld: false })
  onTestFinished(() => club.close())
  const people = ['小会', '钓友甲'].map(nickName => club.users.add({ nickName }, 'phone', nickName).id)
  const [secretary, member] = people.map(club.angler) as [Caller, Caller]
  const ask = (by: Caller, pid: number, content: string) =>
    by.post('/v1/ticket/saveTicket', { pid, content, urls: '', videos: '' })
  await club.guest.post('/v1/report', {
    type: 5,
    title: '鱼种报错',
    sid: '301',
    options: '1',
    note: '图不对',
  })
  await ask(member, 0, '打不开')

  const told = async () =>
    (await secretary.get('/v1/users/pageMessage')).data.records.map(({ title, content }: Titled) => [
      title,
      content,
    ])
  expect([(await member.get('/v1/ticket/isStaffed')).data, await told()]).toEqual([false, []])
  club.tickets.employ(people[0]!)
  expect((await member.get('/v1/ticket/isStaffed')).data).toBe(true)
  // Newest first, so the ticket stands above the correction that was sent before it. For a
  // species, readCorrection leaves out the options, so their "1" does not appear.
  const waiting = [
    ['收到新工单', '打不开'],
    ['收到纠错', '鱼种纠错：黑鲷\n图不对'],
  ]
  expect(await told()).toEqual(waiting)

  // The payload is the number of the ticket as text. Sent back as pid it adds to that ticket,
  // while 0 opens a new one.
  const [{ payload }] = (await secretary.get('/v1/users/pageMessage')).data.records
  await ask(secretary, Number(payload), '请重启应用')
  expect((await member.get('/v1/users/pageMessage')).data.records).toMatchObject([{ content: '请重启应用' }])
  await ask(member, Number(payload), '好了')
  expect((await told())[0]).toEqual(['工单有新留言', '好了'])
})

test('only administrators get reasons and rewards', async () => {
  const [admin, angler] = [server.angler(10001), server.angler(10002)]
  expect((await angler.get('/v1/plaza/optionList', { type: 1 })).code).toBe(500)
  const [reasons, rewards] = await Promise.all(
    [1, 2].map(type => admin.get('/v1/plaza/optionList', { type })),
  )
  expect(reasons?.data[0]).toMatchObject({ id: 1, title: expect.any(String) })
  expect(reasons?.data).not.toEqual(rewards?.data)
})

test('an article has a title and a text, and no address leads out of its folder', async () => {
  const article = await server.guest.get('/v1/news/detail/1')
  expect(article.data).toEqual({ title: '常见问题', content: expect.stringContaining('<h2>') })
  // Decoded, the last one is ../articles/1, which as a path would lead to article 1 again. Its
  // refusal shows that it is not used as a path.
  for (const id of ['2', 'x', '..%2Farticles%2F1']) {
    expect((await server.guest.get(`/v1/news/detail/${id}`)).code).toBe(500)
  }
})

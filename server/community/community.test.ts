import { afterAll, expect, test } from 'vitest'
import { startTestServer } from '../testing'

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

test('whoever finds a mistake can report it, with a word about it', async () => {
  expect(await server.guest.post('/v1/report', { ...report, note: ' ' })).toMatchObject({ msg: '请填写说明' })
  // The phone sends it again when the first answer was lost.
  for (const caller of [server.guest, server.angler(10002)])
    for (const note of ['停车场', report.note])
      expect((await caller.post('/v1/report', { ...report, note, draftId: 'a', secret: 'x' })).code).toBe(100)
  const kept = server.database.all<{ report: string }>('SELECT report FROM user_reports')
  expect(kept.map(each => JSON.parse(each.report))).toEqual(Array(2).fill({ ...report, type: '7' }))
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
  for (const id of ['2', 'x', '..%2Farticles%2F1']) {
    expect((await server.guest.get(`/v1/news/detail/${id}`)).code).toBe(500)
  }
})

/*
 * Tests reviews through the HTTP routes of one server that all tests share. Three users are added
 * before, and each test sees what earlier ones left behind. Tests that count reviews therefore use
 * a water of their own, and the last one relies on its new review being the newest of the first
 * water.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestServer } from '../server.testing'

let server: Awaited<ReturnType<typeof startTestServer>>
beforeAll(async () => {
  server = await startTestServer({ sampleWorld: false })
  for (const id of [1, 2, 3]) {
    server.users.add({ id, nickName: `钓友${id}` }, 'phone', `1390000000${id}`)
  }
})
afterAll(() => server.close())

const water = 100001
const words = '水很清，停车方便，适合新手'
/**
 * Saves a valid five-star review unless `more` overrides a field. The usual words yield three
 * tags: 水质好, 停车方便 and 新手友好.
 */
const save = (user: number, more: object = {}) =>
  server
    .angler(user)
    .post('/v1/water/saveComment', { id: water, type: 7, rating: 5, content: words, picList: '', ...more })
const summary = async (id = water) => (await server.guest.get('/v1/water/commentData', { id, type: 7 })).data
const page = async (more: object = {}, caller = server.guest) =>
  (await caller.post('/v1/water/commentPage', { id: water, type: 7, ...more })).data

test('a review counts in average, stars and tags of its place, and goes with its account', async () => {
  expect(await summary()).toMatchObject({ rating: null, commentTotal: 0, ratingList: [], tagFrequency: {} })
  const picList = 'https://img.example.com/files/0a1b.jpg,https://else.example.com/x.php'
  expect((await save(1, { picList })).code).toBe(100)
  // Gives three complaint tags and brings the average to (5 + 2) / 2 = 3.5.
  await save(2, { rating: 2, content: '人太多，停车难，半天没口，不会再来了' })
  expect(await summary()).toMatchObject({
    rating: 3.5,
    commentTotal: 2,
    score: 3.5,
    commentNum: 2,
    tagFrequency: { 水质好: 1, 停车方便: 1, 新手友好: 1, 人多: 1, 停车难: 1, 鱼口差: 1 },
  })
  const { records, pages } = await page({ tag: '停车方便' })
  expect([pages, records]).toMatchObject([
    1,
    [{ nickName: '钓友1', rating: 5, picList: ['/files/0a1b.jpg'] }],
  ])
  // The account takes its two stars and three tags with it, which leaves the average at 5.
  await server.angler(2).get('/v1/users/destroyAccount')
  expect(await summary()).toMatchObject({ rating: 5, commentTotal: 1, tagFrequency: { 水质好: 1 } })
})

test('a review that comes again, as its answer was lost, takes the place of the first with all that was added', async () => {
  const spot = { id: 100002, draftId: 'a' }
  const shown = async () => (await server.guest.post('/v1/water/commentPage', { id: 100002, type: 7 })).data
  await save(1, spot)
  // Same user and same draft, now with a photo: the total must stay 1.
  await save(1, { ...spot, picList: '/files/0a1b.jpg' })
  expect(await shown()).toMatchObject({
    total: 1,
    records: [{ content: words, picList: ['/files/0a1b.jpg'] }],
  })
  await save(1, { ...spot, rating: 2, content: '今天再去，水很浑，车位少' })
  // Another user may happen to choose the same draft id and still gets a review of his own.
  await save(3, spot)
  expect((await shown()).records).toMatchObject([{ rating: 5 }, { rating: 2, tags: '停车难,水质差' }])
})

test('whoever reviews a place again and again counts once in its stars, by his last word', async () => {
  const id = 100003
  await save(1, { id })
  // Only the last 4 counts in the stars, so the average is (5 + 4) / 2 = 4.5, while the total
  // counts 1 + 3 = 4 reviews.
  for (const rating of [1, 1, 4]) await save(3, { id, rating })
  expect(await summary(id)).toMatchObject({
    rating: 4.5,
    commentTotal: 4,
    ratingList: [
      { ratingType: 5, ratingNum: 1 },
      { ratingType: 4, ratingNum: 1 },
    ],
  })
})

test('what cannot be a review is refused', async () => {
  // The text of nine characters has 13 with its spaces, so it is refused only because the spaces
  // around and within don't help it past the limit of 10.
  const cases = [
    [{ rating: 0 }, '请选择综合评分'],
    [{ rating: 6 }, '请选择综合评分'],
    [{ content: '  九个字九个字九个字  ' }, '评价内容至少10个字'],
    [{ content: '长'.repeat(501) }, '评价内容最多500个字'],
    [{ id: 7 }, '地点不存在'],
    // A lake goes by its own type, not by that of all waters.
    [{ type: 1 }, '地点不存在'],
  ] as const
  for (const [more, msg] of cases) expect(await save(3, more)).toMatchObject({ code: 500, msg })
  expect((await server.guest.post('/v1/water/saveComment', { id: water })).code).toBe(401)
})

test('a useful review is marked once for each user, under one name for good and under the other until the next tap', async () => {
  await save(3, { content: '岸边有树荫，坐一天也不累' })
  const li = server.angler(1)
  // Read as user 1, since `praise` depends on who asks.
  const first = async () => (await page({}, li)).records[0]
  const { id } = await first()
  const mark = (name: string) => li.get('/v1/water/setPraiseComment', { [name]: id })
  // Setting twice leaves one mark; the first switch takes it away and the second brings it back.
  for (const [name, praise] of [
    ['id', true],
    ['id', true],
    ['commentId', false],
    ['commentId', true],
  ] as const) {
    await mark(name)
    expect(await first()).toMatchObject({ praise, praiseNum: praise ? 1 : 0 })
  }
  // A guest sees the count of 1 but has no mark himself.
  expect((await page()).records[0]).toMatchObject({ praise: false, praiseNum: 1 })
})

/*
 * Speaks through the routes as an administrator, anglers and a guest on one server, and checks
 * what comments, praise, deletion, awards and silences do to a catch and who may see it. aCatch
 * puts the catches into the store directly, with li as their author; detail and page read them
 * back, as a guest unless told otherwise. Accounts outlast a test, so those to be removed or
 * banned are made afresh with phone numbers of their own.
 */
import { afterAll, expect, test } from 'vitest'
import { wgs84 } from '../../src/base/coordinates'
import { startTestServer } from '../server.testing'

const server = await startTestServer()
afterAll(() => server.close())
const [admin, li, wang, chen] = [10001, 10002, 10003, 10004].map(server.angler) as [
  ReturnType<typeof server.angler>,
  ReturnType<typeof server.angler>,
  ReturnType<typeof server.angler>,
  ReturnType<typeof server.angler>,
]

const aCatch = (more: object = {}) =>
  server.catches.publish({
    userId: 10002,
    speciesId: '101',
    position: wgs84(31.2, 120.2),
    fishTime: Date.now() - 60_000,
    ...more,
  })
const detail = async (id: number, viewer = server.guest) =>
  (await viewer.get('/v1/catch/getCatchDetail', { id })).data
/**
 * Asks for the comments on the catch itself, as pid is its own number. orderBy 1 puts the latest
 * first, 0 the earliest.
 */
const page = async (id: number, more = {}) =>
  (await server.guest.get('/v1/catch/commentPage', { id, pid: id, currentPage: 1, orderBy: 1, ...more })).data

test('comments and their answers come in pages, in both orders, and the catch counts them', async () => {
  const catchId = aCatch()
  for (let i = 1; i <= 12; i++)
    await wang.post('/v1/catch/saveComment', { catchId, pid: '', content: `第${i}条` })
  const [first] = (await page(catchId, { orderBy: 0 })).records
  await li.post('/v1/catch/saveComment', {
    catchId,
    pid: first.id,
    content: '谢谢',
    remindUserId: first.usersId,
  })
  // The phone sends it again when the first answer was lost.
  for (const content of ['下次', '下次一起'])
    await wang.post('/v1/catch/saveComment', { catchId, pid: first.id, content, draftId: 'a' })

  // The total counts answers, too: 12 comments, '谢谢' and one '下次一起', since the draft number 'a'
  // makes the second sending replace the first. The pages go by the 12 comments alone, ten and
  // then two.
  expect(await page(catchId)).toMatchObject({
    pages: 2,
    total: 14,
    records: [{ content: '第12条' }, {}, {}, {}, {}, {}, {}, {}, {}, {}],
  })
  expect((await page(catchId, { currentPage: 2 })).records).toMatchObject([
    { content: '第2条' },
    {
      content: '第1条',
      subList: [
        { content: '谢谢', usersNickname: '环岛路阿海', remindUserNickname: '集美小潮' },
        { content: '下次一起' },
      ],
    },
  ])
  expect((await detail(catchId)).commentNum).toBe(14)
  expect(await server.guest.post('/v1/catch/saveComment', { catchId, content: '好' })).toMatchObject({
    code: 401,
  })
  expect(await wang.post('/v1/catch/saveComment', { catchId, content: ' ' })).toMatchObject({
    msg: '请填写内容',
  })
})

test('a praise counts once for each user, and goes with his account', async () => {
  const catchId = aCatch()
  const { user } = server.users.arrive('phone', '13900000077')
  const guest = server.angler(user.id)
  // The second praise by wang neither counts again nor takes back his first, so two users make 2.
  for (const caller of [wang, wang, guest]) await caller.get('/v1/catch/praise', { catchId })
  await guest.post('/v1/catch/saveComment', { catchId, content: '好鱼' })
  expect(await detail(catchId, wang)).toMatchObject({ praiseNum: 2, isPraise: true, commentNum: 1 })
  // Praise falls from 2 to 1. His comment has no answers and vanishes altogether, whereas the next
  // test leaves an answered one as a shell.
  await guest.get('/v1/users/destroyAccount')
  expect(await detail(catchId)).toMatchObject({ praiseNum: 1, isPraise: false, commentNum: 0 })
})

test('among the answers to a comment the author of the catch is heard, and whoever leaves takes no words of others along', async () => {
  const catchId = aCatch()
  const say = (by: typeof li, content: string, pid = '') =>
    by.post('/v1/catch/saveComment', { catchId, pid, content })
  const { user } = server.users.arrive('phone', '13900000078')
  const leaving = server.angler(user.id)
  await say(leaving, '在哪里钓的？')
  const [{ id: pid }] = (await page(catchId)).records
  await say(li, '海边')
  await say(li, '五缘湾')
  for (const words of ['骗人', '别信他']) await say(wang, words, pid)
  await say(li, '以前的话', pid)
  await say(li, '欢迎一起来', pid)
  for (const words of ['哼', '哼哼']) await say(wang, words, pid)
  await say(leaving, '谢谢', pid)
  const words = async () =>
    (await page(catchId)).records.at(-1).subList.map((said: { content: string }) => said.content)
  // The answers run from the latest to the earliest, except that li's latest, as the author's, is
  // moved to the front; his earlier '以前的话' stays in its turn.
  expect(await words()).toEqual(['欢迎一起来', '谢谢', '哼哼', '哼', '以前的话', '别信他', '骗人'])

  await leaving.get('/v1/users/destroyAccount')
  expect(await words()).toEqual(['欢迎一起来', '哼哼', '哼', '以前的话', '别信他', '骗人'])
  // The question had answers by others, so an emptied comment stays to hold them, last because it
  // is the oldest. It no longer counts: of ten, the question and '谢谢' are gone, which leaves 8.
  expect((await page(catchId)).records.at(-1)).toMatchObject({ content: '评论已删除', usersId: '' })
  expect((await detail(catchId)).commentNum).toBe(8)
  // Once its last answer is gone the emptied comment goes as well, which leaves li's two.
  for (const { id } of (await page(catchId)).records.at(-1).subList) server.comments.remove(Number(id))
  expect((await page(catchId)).records).toMatchObject([{ content: '五缘湾' }, { content: '海边' }])
  expect((await detail(catchId)).commentNum).toBe(2)
})

test('nobody comments on, praises or learns of what is not shared', async () => {
  const catchId = aCatch({ isShared: false })
  // Even the administrator gets the words for a missing catch, so the refusal doesn't tell that it
  // exists.
  const refused = { code: 404, msg: '渔获不存在或已删除' }
  expect(await wang.post('/v1/catch/saveComment', { catchId, content: '在吗' })).toMatchObject(refused)
  expect(await wang.get('/v1/catch/praise', { catchId })).toMatchObject(refused)
  expect(await admin.get('/v1/catch/delete', { catchId, optionId: 1 })).toMatchObject(refused)
  expect(await server.guest.get('/v1/catch/commentPage', { id: catchId })).toMatchObject(refused)
})

test('a catch is deleted by its author, or by an administrator who says why, and awarded by him alone', async () => {
  const [one, other] = [aCatch(), aCatch()]
  // The refused attempts must leave this catch as it is, for it is awarded afterwards and then
  // deleted by li, who needs no reason.
  expect((await wang.get('/v1/catch/delete', { catchId: one, optionId: 1 })).code).toBe(500)
  expect(await admin.get('/v1/catch/delete', { catchId: one, optionId: '' })).toMatchObject({
    msg: '请选择删除原因',
  })
  expect((await wang.get('/v1/catch/award', { id: one, optionId: 1 })).code).toBe(500)
  expect((await admin.get('/v1/catch/award', { id: one, optionId: 1 })).code).toBe(100)
  expect((await detail(one)).awardContent).toContain('20')

  expect((await li.get('/v1/catch/delete', { catchId: one, optionId: '' })).code).toBe(100)
  expect((await admin.get('/v1/catch/delete', { catchId: other, optionId: 2 })).code).toBe(100)
  // The second catch, taken down by the administrator, is gone for him as well, while li still
  // reads it below.
  expect([await detail(one), await detail(other), await detail(other, admin)]).toEqual([null, null, null])

  // It stays in its author's diary, who reads why, and can't share it again.
  expect((await li.get('/v1/users/pageMessage')).data.records[0].content).toContain('“广告或交易信息”')
  const { shareFriends, withheldFor, ...told } = await detail(other, li)
  expect([shareFriends, withheldFor]).toEqual([1, '广告或交易信息'])
  // Here li asks for it to be shared again. The save succeeds and changes the words, but a guest
  // still gets null.
  const edit = { ...told, id: other, fishList: ['/files/catch-101x1.jpg'], shareFriends: 1, content: '改过' }
  expect((await li.post('/v1/catch/save', edit)).msg).toBe('成功')
  expect([(await detail(other, li)).content, await detail(other)]).toEqual(['改过', null])
})

test('only an administrator mutes; who is muted goes on reading, praising and following', async () => {
  const catchId = aCatch()
  expect((await wang.get('/v1/users/noTalking', { id: 10004, mode: 1 })).code).toBe(500)
  const before = (await chen.get('/v2/users/center')).data.nickName
  expect((await admin.get('/v1/users/noTalking', { id: 10004, mode: 1 })).code).toBe(100)
  expect(await chen.post('/v1/catch/saveComment', { catchId, content: '好' })).toMatchObject({
    msg: '您已被禁言，暂时不能评论',
  })
  expect((await chen.get('/v1/catch/praise', { catchId })).code).toBe(100)
  // A name stands over all that he has said before.
  const rename = async (nickName: string) =>
    (await chen.post('/v1/users/modifyInfo', { nickName, city: '泉州市' })).code
  // The name he already has must pass, or he couldn't save a change of city while muted.
  expect([await rename('某人是骗子'), await rename(before)]).toEqual([500, 100])

  expect(await chen.get('/v1/plaza/attentionUsers', { id: 10002 })).toMatchObject({
    code: 100,
    msg: '关注成功',
  })
  expect((await detail(catchId, chen)).isAttention).toBe(1)
  // The same request follows and, sent again, stops following.
  expect(await chen.get('/v1/plaza/attentionUsers', { id: 10002 })).toMatchObject({ msg: '已取消关注' })
  expect((await detail(catchId, chen)).isAttention).toBe(0)
})

test('a ban outlives muting, a removed account and a new one, until the operator lifts it', async () => {
  const arrive = () => server.users.arrive('phone', '13900000079').user.id
  const silence = (id: number, mode: number) => admin.get('/v1/users/noTalking', { id, mode })
  const first = arrive()
  // Ban first, then mute: the milder mode that comes later must not replace the ban.
  for (const mode of [2, 1]) expect((await silence(first, mode)).code).toBe(100)
  await server.angler(first).get('/v1/users/destroyAccount')
  // The same phone number arrives anew after the removal, and the ban has to be found for this
  // account, too.
  const second = arrive()
  expect(await server.angler(second).post('/v1/catch/save')).toMatchObject({
    msg: '您已被封禁，暂时不能发布渔获',
  })
  server.anglers.endSilence(second)
  expect(server.anglers.silenceOf(second)).toBeUndefined()
})

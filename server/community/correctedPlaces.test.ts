/*
 * Follows corrections of places from the report to the page: somebody sends one, a member of the
 * staff decides, and the place is read again. The first test runs two servers one after the other
 * on the same data folder, to see what outlives the sender's account and a restart. The second
 * sends many kinds of correction for one fishing ground of a fresh sample world and compares the
 * whole place at the end.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createCanvas } from '@napi-rs/canvas'
import { afterAll, expect, test } from 'vitest'
import { convertCoordinates, wgs84 } from '../../src/base/coordinates'
import { placeKind } from '../../src/shared/placeKind'
import type { Place } from '../places/places'
import { Caller, startTestServer } from '../server.testing'

const dataFolder = mkdtempSync(join(tmpdir(), 'ostrelle-'))
afterAll(() => rmSync(dataFolder, { recursive: true }))

test('an accepted correction stands on the page at once, and holds without its sender and after a restart', async () => {
  const server = await startTestServer({ dataFolder })
  const [li, secretary] = ['13900000001', '13900000002'].map(phone => {
    const { id } = server.users.arrive('phone', phone).user
    return Object.assign(new Caller(server, server.users.startSession(id)), { id })
  }) as [Caller & { id: number }, Caller & { id: number }]
  server.tickets.employ(secretary.id)
  const [shop, closed] = server.places.ofKind(placeKind.shop) as [Place, Place]
  const shown = async (id: number) => (await server.guest.get('/v1/shop/getShopAddressInfo', { id })).data
  const report = { type: 7, subType: 17, title: '渔具店', note: '打过电话', draftId: 'a' }
  // Gives the number of the ticket, read from the secretary's newest message, so corrections have
  // to be sent one at a time. The draftId differs by place and option, as a repeated one would
  // replace the earlier ticket.
  const correct = async (id: number, options: string, attach: string, picList = '') => {
    const told = { ...report, picList, sid: String(id), options, attach, draftId: `${id}.${options}` }
    expect((await li.post('/v1/report', told)).code).toBe(100)
    return Number((await secretary.get('/v1/users/pageMessage')).data.records[0].payload)
  }
  const decide = (by: Caller, id: number, isAccepted: boolean) =>
    by.post('/v1/ticket/decideCorrection', { id, isAccepted })

  const ticket = await correct(shop.id, '联系方式', '0592-1234567')
  const before = (await shown(shop.id)).tel
  const { changes } = (await secretary.get('/v1/ticket/getTicketDetail', { id: ticket })).data
  expect(changes).toMatchObject([{ name: '电话', before, after: '0592-1234567' }])
  expect((await li.get('/v1/ticket/getTicketDetail', { id: ticket })).data.changes).toBeUndefined()
  // Neither the sender nor an administrator may decide, only somebody employed for tickets.
  for (const other of [li, server.angler(10001)]) expect((await decide(other, ticket, true)).code).toBe(500)
  expect((await decide(secretary, ticket, true)).code).toBe(100)
  // The first decision holds: a later no is refused, and the new number stays.
  expect((await decide(secretary, ticket, false)).msg).toBe('这条纠错已经处理过了')
  expect((await shown(shop.id)).tel).toBe('0592-1234567')

  const picture = await li.upload(new Uint8Array(createCanvas(2, 2).toBuffer('image/jpeg')))
  const { picList } = await shown(shop.id)
  await decide(secretary, await correct(shop.id, '更新照片', '', picture), true)
  expect((await shown(shop.id)).picList).toEqual([expect.stringContaining('/files/'), ...picList])

  const wrong = await correct(shop.id, '基础信息', '隔壁渔具')
  await decide(secretary, wrong, false)
  await decide(secretary, await correct(closed.id, '已关闭', '永久关闭'), true)
  expect(await shown(closed.id)).toBeNull()
  const { records, total } = (await li.get('/v1/ticket/ownTickets')).data
  // Newest first: the closed shop, the rejected name, the picture, the telephone number. Each
  // decision also sent the user one message, hence the 4 unread ones below.
  expect([total, records.map(({ lastReply }: { lastReply: string }) => lastReply.slice(0, 5))]).toEqual([
    4,
    ['已采纳，地', '核实后没有', '已采纳，地', '已采纳，地'],
  ])
  expect((await li.get('/v1/users/unreadMessageListNum')).data.status0).toBe(4)
  await li.get('/v1/users/destroyAccount')
  // The picture goes with the account that uploaded it. The telephone number stays, as the second
  // server shows.
  expect((await shown(shop.id)).picList).toEqual(picList)
  await server.close()

  const again = await startTestServer({ dataFolder })
  expect(again.places.find(shop.id)).toMatchObject({ about: { tel: '0592-1234567' } })
  expect(again.places.find(shop.id)?.name).not.toBe('隔壁渔具')
  expect(again.places.find(closed.id)).toBeUndefined()
  await again.close()
})

test('each kind of correction changes what the page shows, and what needs a reader changes nothing', async () => {
  const server = await startTestServer()
  const [secretary] = server.tickets.staff()
  const staff = server.angler(secretary!)
  // It has no claim yet, so the claimStatus 1 at the end must come from the correction.
  const ground = server.places.ofKind(placeKind.fishingGround).find(({ about }) => !about.claimStatus)!
  const to = convertCoordinates(wgs84(24.65, 118.04), 'gcj02')
  // Each row is options, attach and attach1. Words instead of coordinates, an empty telephone
  // number and rules are accepted but change nothing. The same holds for constructor, a name that
  // plain objects inherit, so that a simple lookup by it would find something. A closure for
  // repairs only sets the opening time, while 永久关闭 in the test above takes the place off the page.
  const corrections = [
    ['基础信息', '金山湖钓场', ''],
    ['位置标注', `${to.lat},${to.lng}`, ''],
    ['位置标注', '在桥边', ''],
    ['时间收费', '', '90元/天'],
    ['联系方式', '', ''],
    ['已关闭', '整修中', ''],
    ['规则制度', '', ''],
    ['constructor', '', ''],
    ['认领钓场', '老张', '13900000001'],
  ]
  for (const [options, attach, attach1] of corrections) {
    const told = {
      type: 7,
      title: ground.name,
      sid: String(ground.id),
      options,
      attach,
      attach1,
      note: '是的',
    }
    await server.guest.post('/v1/report', told)
    const { id } = server.database.get<{ id: number }>('SELECT max(id) AS id FROM tickets')!
    expect((await staff.post('/v1/ticket/decideCorrection', { id, isAccepted: true })).code).toBe(100)
  }
  const after = server.places.find(ground.id)!
  expect(after).toEqual({
    ...ground,
    name: '金山湖钓场',
    position: after.position,
    about: { ...ground.about, costPrice: '90元/天', openTime: '暂停营业（整修中）', claimStatus: 1 },
  })
  // The position was sent in gcj02 and is kept in wgs84. Converting may cost the last digits, so 5
  // places are compared, a difference below 0.000005 degrees.
  expect(after.position.lat).toBeCloseTo(24.65, 5)
  expect(after.position.lng).toBeCloseTo(118.04, 5)
  await server.close()
})

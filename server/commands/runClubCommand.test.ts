/*
 * Gives operator commands to a test server and checks the answers, the stores and what phones get
 * from the API. Most tests share one server and its three first members, and build on what earlier
 * ones left, so their order matters: member 3, for example, is deleted near the end. The last test
 * starts a server of its own on a folder on disk, and runs the command through a second connection
 * to the same database.
 */
import { mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import type { Feature } from 'geojson'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { dayMs, dayOf } from '../../src/base/chinaTime'
import { convertCoordinates, type Wgs84, wgs84 } from '../../src/base/coordinates'
import { serverCode } from '../../src/shared/serverCode'
import { Database } from '../database'
import { DrawingOffice } from '../drawing/DrawingOffice'
import { Caller, startTestServer } from '../server.testing'
import { openStores } from '../stores'
import { lakes } from '../world/geography/waters'
import { runClubCommand } from './runClubCommand'

let server: Awaited<ReturnType<typeof startTestServer>>
beforeAll(async () => {
  server = await startTestServer({ sampleWorld: false })
  const names = ['老林', '老林头', '海鸥']
  // Gives members 1, 2 and 3 the phones 13900000001, 13900000002 and 13900000003. The tests call
  // them by either number.
  names.forEach(
    (nickName, i) => void server.users.add({ id: i + 1, nickName }, 'phone', `1390000000${i + 1}`),
  )
})
afterAll(() => server.close())

/**
 * Splits at every blank and knows no quotes, so a name or address in these lines is one word.
 */
const run = (line: string) => runClubCommand(server.database, server, line.split(' '))

test('an operator finds people by phone, number or name, and gives and takes their roles', () => {
  expect(run('admin 13900000001')).toBe('member 1 "老林" 13900000001 admin')
  run('staff 2')
  // The last argument is the admin who did it, whom `find` then names. A silence by command names
  // nobody.
  server.anglers.silence(3, 'banned', 1)
  expect(run('find 老').split('\n')).toEqual([
    'member 2 "老林头" 13900000002 staff',
    'member 1 "老林" 13900000001 admin',
  ])
  const banned = 'member 3 "海鸥" 13900000003 banned by admin 1 "老林"'
  // Muting somebody who is banned leaves the ban as it is. Only after the pardon below does the
  // same command mute him.
  expect([run('find 3'), run('find banned'), run('mute 3')]).toEqual([banned, banned, banned])
  run('admin 1 off')
  run('staff 2 off')
  run('pardon 3')
  expect(run('find 老').split('\n')).toEqual(['member 2 "老林头" 13900000002', 'member 1 "老林" 13900000001'])
  expect(run('mute 3')).toBe('member 3 "海鸥" 13900000003 muted')
  run('pardon 3')
  // Anybody may choose the number of somebody who has yet to come.
  server.users.add({ id: 4, nickName: '13900000009' }, 'phone', '13900000004')
  // Only part of each message is compared. "Say what to do" opens the usage text, which comes
  // where the words fit no command: "delete 老林" says no kind of thing to delete.
  for (const [line, reason] of [
    ['admin 13900000009', 'Nobody has the number 13900000009'],
    ['admin 老林', 'Nobody has the number 老林'],
    ['delete comment 7', 'There is no comment 7'],
    ['show catch 7', 'There is no catch 7'],
    ['delete 老林', 'Say what to do'],
    ['find', 'Say what to do'],
    // In groups, the first of which is somebody else's number.
    ['delete member 1 3900 0000 02', '"3900 0000 02" is too much'],
    ['admin 1 3900000002', '"3900000002" is too much'],
    ['admin 1 OFF', '"OFF" is too much'],
  ] as const)
    expect(() => run(line)).toThrow(reason)
  // The number of member 2 stood in pieces in some of these lines. He is still there, and has no
  // role.
  expect(run('find 老林头')).toBe('member 2 "老林头" 13900000002')
})

test('an operator takes an offending name and avatar away, also from a phone that sends them late', async () => {
  const { user } = server.users.arrive('phone', '13900000005')
  const phone = new Caller(server, server.users.startSession(user.id))
  const [nickName, avatarUrl] = ['骂人的', '/files/0123456789abcdef01234567.jpg']
  // The times of both edits are taken once, before the name is taken away. The second save sends
  // them again, as a phone does that was offline in between.
  const edits = JSON.stringify({ nickName: server.now(), avatarUrl: server.now() })
  const save = () => phone.post('/v1/users/modifyInfo', { nickName, avatarUrl, edits })
  await save()
  expect(run('rename 13900000005')).toMatch(/"钓友\d{4}" 13900000005$/)
  await save()
  // Neither the name nor the avatar has come back with the late save.
  expect(server.users.find(user.id)).toMatchObject({
    nickName: expect.stringMatching(/^钓友/),
    avatarUrl: '',
  })
})

test('an operator adds a place, changes and moves it, and takes it away for a while', () => {
  const line = run('place add shop 24.48,118.09 老张渔具 湖滨中路8号')
  // The second word of the answer is the number of the new place, by which all later commands call
  // it.
  const [, number] = line.split(' ')
  expect(line).toBe(`shop ${number} "老张渔具" 湖滨中路8号 24.48,118.09`)
  run(`place ${number} phone 0592-5550000`)
  run(`place ${number} at 24.49,118.1`)
  const known = `shop ${number} "老张渔具" 湖滨中路8号 24.49,118.1 0592-5550000`
  expect(run('find 老张')).toBe(known)
  expect(run(`place ${number} remove`)).toBe(`${known} removed`)
  expect(run('find 老张')).toBe('Nothing is found.')
  expect([run(`place ${number} return`), run('find 老张')]).toEqual([known, known])
  // In turn: a place that never was, a latitude of 118.1 where 90 is the highest, hours for a
  // shop, which only markets and grounds take, and a kind that cannot be added.
  for (const [wrong, reason] of [
    ['place 7 return', 'There is no place 7'],
    [`place ${number} at 118.1,24.49`, 'Say what to do'],
    [`place ${number} hours 08:00-18:00`, 'Say what to do'],
    ['place add water 24.48,118.09 湖', 'Say what to do'],
  ] as const)
    expect(() => run(wrong)).toThrow(reason)
  run(`place ${number} remove`)
})

test('a place that closed for good is on no map, and tells whoever follows it or has its page open', async () => {
  const { user } = server.users.arrive('phone', '13900000006')
  const member = new Caller(server, server.users.startSession(user.id))
  const [, number = ''] = run('place add spot 36.07,103.87 雁滩鱼塘').split(' ')
  const position = wgs84(36.07, 103.87)
  server.catches.publish({ userId: user.id, speciesId: '101', position, fishTime: server.now() })
  await member.get('/v1/water/setWaterFollowed', { ids: number, type: 8 })
  const box = { minLat: 36, maxLat: 36.2, minLon: 103.8, maxLon: 104 }
  // Counts the signs in each part of the answer, so [1, 1] means one in both.
  const signs = async () =>
    (await member.get('/v1/fisherMap/newMapData', { type: '8,12', ...box })).data.map(
      ({ geoData }: { geoData: object[] }) => geoData.length,
    )
  const spot = () => member.get('/v1/water/spotDetail', { waterSpotId: number })
  const followed = async () => (await member.get('/v1/water//waterFollowedList')).data
  expect(await signs()).toEqual([1, 1])

  // Without days this is for good: the signs vanish and the page answers 404, but whoever follows
  // the place still has it in the list, with the reason.
  run(`place ${number} closed`)
  expect(await signs()).toEqual([0, 0])
  expect(await spot()).toMatchObject({ code: 404, msg: '已永久关闭' })
  expect(await followed()).toMatchObject([{ name: '雁滩鱼塘', description: '已永久关闭' }])
  // The same call as above now ends the following, which must also work for a place that has
  // closed.
  await member.get('/v1/water/setWaterFollowed', { ids: number, type: 8 })
  expect(await followed()).toEqual([])

  run(`place ${number} return`)
  expect([await signs(), (await spot()).code]).toEqual([[1, 1], 100])
  const today = dayOf(server.now())
  expect(run(`place ${number} closed ${today} ${today}`)).toMatch(`closed from ${today} to ${today}`)
  // A closure by days keeps the place on the map. Its page tells the days, and leaves out the
  // feedback tags and the analysis.
  expect((await spot()).data).toMatchObject({ closure: { from: today, until: today }, feedbackTags: [] })
  expect((await spot()).data.aiAnalysis).toBeUndefined()
  expect(await signs()).toEqual([1, 1])
})

test('where the operator forbids fishing, pages, index and the phones’ own map say so until it is over', async () => {
  const [, pond = ''] = run('place add spot 36.07,103.87 雁滩鱼塘').split(' ')
  const lake = lakes.find(({ name }) => name === '坂头水库')!
  // The position goes out in GCJ-02, as the API takes it. In WGS-84 it would be understood as a
  // point some hundred metres away.
  const index = async ({ lat, lng }: Wgs84) => {
    const at = convertCoordinates(wgs84(lat, lng), 'gcj02')
    const asked = { lat: at.lat, lon: at.lng, fishId: '101', fishingType: 't' }
    return (await server.guest.post('/v1/map/indexData', asked)).code
  }
  // Counts only zones whose name tells a day and the ban, as in "9月30日禁钓". Others in the answer do
  // not matter here.
  const zones = async () => {
    const world = { minLng: 73, maxLng: 136, minLat: 17, maxLat: 54, zoom: 10 }
    const { features } = (await server.guest.get('/v1/banZone/bbox', world)).data
    return features.filter(({ properties }: Feature) => /月\d+日禁钓/.test(properties?.name)).length
  }
  // The pond is asked about 0.001 degrees north of its own position, some 110 metres, so the ban
  // has to reach beyond the point itself.
  const places: [string, Wgs84][] = [
    [pond, wgs84(36.071, 103.87)],
    [String(lake.id), lake.center],
  ]
  // Counted from the server's clock, in days of China, so the periods below fit whenever the test
  // runs.
  const [yesterday, today, tomorrow] = [-1, 0, 1].map(days => dayOf(server.now() + days * dayMs))
  for (const [number, at] of places) {
    expect([await index(at), await zones()]).toEqual([100, 0])
    // Holds today, so the index is refused and the zone is on the map.
    run(`place ${number} no-fishing ${today} ${tomorrow}`)
    expect([await index(at), await zones()]).toEqual([404, 1])
    // Replaces the ban before it. This one is over, so neither index nor map knows of it.
    run(`place ${number} no-fishing ${yesterday} ${yesterday}`)
    expect([await index(at), await zones()]).toEqual([100, 0])
    // A ban that has yet to begin is on the map already, while the index still answers today.
    run(`place ${number} no-fishing ${tomorrow} ${tomorrow}`)
    expect([await index(at), await zones()]).toEqual([100, 1])
    run(`place ${number} return`)
    expect([await index(at), await zones()]).toEqual([100, 0])
  }
  // A single day, a day that does not exist, as September has 30, and an end before the beginning.
  for (const wrong of ['2026-09-01', '2026-09-31 2026-10-01', '2026-10-02 2026-10-01'])
    expect(() => run(`place ${pond} no-fishing ${wrong}`)).toThrow('Say what to do')
  // A lake takes only `no-fishing` and `return`.
  expect(() => run(`place ${lake.id} name 湖`)).toThrow('Say what to do')
})

test('an operator signs somebody out of a phone that was stolen, and of all others', async () => {
  const { id } = server.users.add({ nickName: '失主' }, 'phone', '13900000007')
  const thief = new Caller(server, server.users.startSession(id))
  run(`signout ${id}`)
  expect((await thief.get('/v2/users/center')).code).toBe(serverCode.signedOut)
  // The phone hears the same when the member is gone altogether: signed out, and no error of
  // another kind.
  run(`delete member ${id}`)
  expect((await thief.get('/v2/users/center')).code).toBe(serverCode.signedOut)
})

test('a catch that an admin has taken from all others can be seen again, if its author still wants that', async () => {
  // The first test has taken this role away again, and only an admin may withhold catches.
  run('admin 1')
  const [admin, author] = [1, 2].map(id => new Caller(server, server.users.startSession(id))) as [
    Caller,
    Caller,
  ]
  const told = {
    speciesId: '101',
    position: wgs84(31.2, 120.2),
    fishTime: 0,
    photos: ['/files/catch-101x1.jpg'],
  }
  const [shown, hidden] = [1, 2].map(() => server.catches.publish({ userId: 2, ...told })) as [number, number]
  for (const catchId of [shown, hidden]) await admin.get('/v1/catch/delete', { catchId, optionId: 1 })
  // The catch published later comes first. The reason at the end belongs to the option that the
  // admin chose.
  expect(run('find withheld').split('\n')).toEqual(
    [hidden, shown].map(id => `catch ${id} of "老林头" withheld by admin 1 "老林": 与钓鱼无关`),
  )
  // His phone was offline when he took it back himself.
  const edits = JSON.stringify({ isShared: Date.now() })
  const edit = { fishId: '101', lat: 31, lon: 120, fishList: told.photos, shareFriends: 0, edits }
  // The author's edit is accepted although the catch is withheld at that time.
  expect((await author.post('/v1/catch/save', { id: hidden, ...edit })).code).toBe(100)
  for (const id of [shown, hidden]) run(`show catch ${id}`)
  // `show` only lifts what the admin did. The second catch stays hidden, as its author no longer
  // shares it.
  expect([shown, hidden].map(id => server.catches.find(id)?.id)).toEqual([shown, undefined])
  expect(run('find withheld')).toBe('Nothing is found.')
})

test('an operator removes rude words, and a member with all that is his', () => {
  const caught = { speciesId: '101', position: wgs84(31.2, 120.2), fishTime: 0 }
  // Belongs to member 1, so that the comments of member 3 hang on a catch which outlives him. The
  // catch after it is his own, and must go with him.
  const catchId = server.catches.publish({ userId: 1, ...caught })
  server.catches.publish({ userId: 3, ...caught })
  const comment = server.comments.add({ catchId, userId: 3, content: '一派胡言' })
  const review = server.reviews.add({ placeId: 100001, userId: 3, rating: 1, content: '老板胡言乱语' })
  expect(run('find 胡言')).toBe(
    `comment ${comment} by "海鸥": 一派胡言\nreview ${review} by "海鸥": 老板胡言乱语`,
  )
  expect(run(`delete comment ${comment}`)).toBe(`Deleted: comment ${comment} by "海鸥": 一派胡言`)
  run(`delete review ${review}`)
  expect(run('find 胡言')).toBe('Nothing is found.')
  server.comments.add({ catchId, userId: 3, content: '胡言' })
  server.reviews.add({ placeId: 100001, userId: 3, rating: 1, content: '一派胡言' })
  // Takes the comment and the review in one go, and leaves the member himself for the next
  // command.
  run('delete words 3')
  expect(run('find 胡言')).toBe('Nothing is found.')
  expect(run('delete member 3')).toBe('Deleted: member 3 "海鸥" 13900000003')
  expect(server.database.has('SELECT 1 FROM catches WHERE user_id = 3')).toBe(false)
})

test('of a member whom the command deletes the running server shows nothing any more', async () => {
  // A folder on disk, as two connections have to share the database.
  const dataFolder = mkdtempSync(join(tmpdir(), 'ostrelle-'))
  const running = await startTestServer({ dataFolder })
  const { user } = running.users.arrive('phone', '13900000077')
  const caller = new Caller(running, running.users.startSession(user.id))
  await caller.post('/v1/fisherMap/saveMap', {
    name: '海图',
    tileUrl: 'https://a.example/{z}/{x}/{y}?key=secret',
  })
  const { position } = running.places.find(8031)!
  running.catches.publish({ userId: user.id, speciesId: '101', position, fishTime: Date.now() })
  const friends = async () => {
    const { data } = await running.guest.get('/v1/water/spotDetail', { waterSpotId: 8031 })
    return data.activeFriendList.map(({ usersId }: { usersId: string }) => Number(usersId))
  }
  // Asked once before the deletion, so that a list which the server kept in memory would still
  // show him afterwards.
  expect(await friends()).toContain(user.id)

  // Opens the same folder a second time, as the command does in a process of its own while the
  // server runs.
  const database = new Database(dataFolder, { asItIs: true })
  const stores = openStores(database, new DrawingOffice(), Date.now)
  runClubCommand(database, stores, ['delete', 'member', '13900000077'])
  stores.pictures.close()
  database.close()
  expect(await friends()).not.toContain(user.id)
  // The map that he saved above was the only one, and has gone with him.
  expect(running.database.has('SELECT 1 FROM map_sources')).toBe(false)
  await running.close()
  rmSync(dataFolder, { recursive: true })
})

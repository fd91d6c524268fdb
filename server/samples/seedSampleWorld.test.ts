/*
 * Starts real test servers on data folders to check when the sample world is put in, kept out or
 * taken away. What matters is mostly what survives a restart, so several tests close a server and
 * open another on the same folder or a copy. All these folders lie under one temporary directory,
 * removed at the end.
 */
import { cpSync, mkdtempSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { afterAll, expect, test } from 'vitest'
import { wgs84 } from '../../src/base/coordinates'
import { placeKind } from '../../src/shared/placeKind'
import { startTestServer } from '../server.testing'

const dataFolder = mkdtempSync(join(tmpdir(), 'ostrelle-'))
afterAll(() => rmSync(dataFolder, { recursive: true }))

/**
 * The place added in the first test, at 24.45 and 118.1, lies inside this box, so the map has to
 * show it.
 */
const bay = { minLat: 24.4, maxLat: 24.6, minLon: 118, maxLon: 118.25 }
const here = { lat: 24.4546, lon: 118.081 }

test('without its sample world a server starts empty, answers in a friendly way, and shows what comes in', async () => {
  const server = await startTestServer({ sampleWorld: false })
  const { user } = server.users.arrive('phone', '13900000001')
  const li = server.angler(user.id)
  // Functions, not values, because the same question is asked before and after the place is added.
  const spotsInBay = async () =>
    (await li.get('/v1/fisherMap/newMapData', { type: placeKind.spot, ...bay })).data[0].geoData
  const found = async () =>
    (await server.guest.post('/v1/water/searchKeyword', { keyword: '新礁石' })).data.length

  expect(await spotsInBay()).toEqual([])
  const emptyPage = { records: [], current: 1, pages: 0, total: 0 }
  expect((await li.get('/v3/shop/nearShopPage', here)).data).toEqual(emptyPage)
  expect((await li.get('/v1/water//waterFollowedList')).data).toEqual([])
  expect((await li.get('/v1/ai/weatherIndexReportPage')).data).toEqual(emptyPage)
  expect((await li.post('/v1/reGeo', here)).data.city).toBe('厦门市')
  expect(await found()).toBe(0)

  // Its name is the keyword that found searches for, so the count has to go from 0 to 1.
  const waterSpotId = server.places.add({
    kind: placeKind.spot,
    name: '新礁石',
    position: wgs84(24.45, 118.1),
    address: '厦门市',
    about: {},
  })
  // The server's own id is a number, while the map gives it as a string.
  expect((await spotsInBay())[0]).toMatchObject({ id: String(waterSpotId), name: '新礁石' })
  expect(await found()).toBe(1)
  expect((await li.get('/v1/water/spotDetail', { waterSpotId, ...here })).data).toMatchObject({
    name: '新礁石',
    picList: [],
  })
  await server.close()
})

test('a folder that began without the sample world never gets it, not even before its first user', async () => {
  const own = join(dataFolder, 'own')
  // The order is the point: the first round creates the folder without samples, the second turns
  // them on and must still find no place and no user 10001.
  for (const sampleWorld of [false, true]) {
    const server = await startTestServer({ dataFolder: own, sampleWorld })
    expect([server.places.all(), server.users.find(10001)]).toEqual([[], undefined])
    await server.close()
  }
})

test('a data folder is seeded once, and only its places follow their list', async () => {
  const first = await startTestServer({ dataFolder })
  const { length } = first.places.all()
  // A trace to look for later: if the users were seeded again, 10004 would be back.
  await first.angler(10004).get('/v1/users/destroyAccount')
  await first.close()

  // Two rounds are needed, since the name spoiled in the first can be seen to be restored only in
  // the second.
  for (const _ of ['restarted', 'started again']) {
    const next = await startTestServer({ dataFolder })
    const [spot] = next.places.all()
    // An equal length also shows that adding the spot under its own id replaced it and made no
    // second one.
    expect([next.places.all().length, spot?.name]).toEqual([length, '白城礁石'])
    // As if the sample world had called it otherwise until the next start.
    next.places.add({ ...spot!, name: '旧名' })
    expect([next.users.find(10004), next.users.find(10001)?.isAdmin]).toEqual([undefined, true])
    // As many as sampleReports makes; a second seeding would add to them.
    expect(next.reports.count(10001)).toBe(32)
    await next.close()
  }
})

test('when the samples are turned off, their staff and admin go, and what has waited reaches whoever is staff', async () => {
  const place = join(dataFolder, 'turned off')
  const waiting = await startTestServer({ dataFolder: place })
  const { tickets, messages, users } = waiting
  const [li, secretary] = [
    users.arrive('phone', '13900000001').user.id,
    users.arrive('phone', '13900000002').user.id,
  ]
  // One ticket comes before the secretary is employed and one after, so both ways to the new staff
  // are covered.
  tickets.add({ userId: li, content: '登录不了' })
  tickets.employ(secretary)
  tickets.add({ userId: li, content: '没有声音' })
  expect(messages.count(secretary).total).toBe(2)
  await waiting.close()

  // This process still holds the files that it has closed.
  const later = join(dataFolder, 'later')
  // Copied after the close, so that the first server no longer writes to what is being copied.
  cpSync(place, later, { recursive: true })
  const own = await startTestServer({ dataFolder: later, sampleWorld: false })
  expect(own.tickets.staff()).toEqual([secretary])
  // A missing user would give undefined and fail, so the account has to remain and lose just its
  // rights.
  expect(own.users.find(10001)?.isAdmin).toBe(false)
  // Sorted because the order of arrival is not under test; the expected list is in the order of
  // the character codes.
  expect(
    own.messages
      .page(secretary, 1, 9)
      .map(({ content }) => content)
      .sort(),
  ).toEqual(['没有声音', '登录不了'])
  await own.close()
})

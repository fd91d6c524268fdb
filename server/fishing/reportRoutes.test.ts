/*
 * Reads fishing reports through the HTTP routes as their owner, as another user and as a guest.
 * One server with its sample reports serves the first two tests; the last starts a second one with
 * a clock of its own, because it needs a day whose weather is dangerous throughout.
 */
import { afterAll, expect, test } from 'vitest'
import { wgs84 } from '../../src/base/coordinates'
import { placeKind } from '../../src/shared/placeKind'
import { startTestServer } from '../server.testing'

const server = await startTestServer({ now: () => Date.parse('2026-07-20T10:20:00+08:00') })
afterAll(() => server.close())
const owner = server.angler(10001)

const page = async (currentPage: number) =>
  (await owner.get('/v1/ai/weatherIndexReportPage', { currentPage })).data

test('the pages hold every report once, newest first, of all three outcomes', async () => {
  const { pages } = await page(1)
  // Page 1 is asked for first to learn how many pages there are; then all are fetched at once.
  // Promise.all keeps their order, which the check on the times below depends on.
  const records = (await Promise.all(Array.from({ length: pages }, (_, i) => page(i + 1)))).flatMap(
    ({ records }) => records,
  )
  expect(records.length).toBeGreaterThanOrEqual(30)
  expect(new Set(records.map(({ id }) => id)).size).toBe(records.length)
  const times = records.map(({ createTime }) => createTime)
  // Sorts a copy, because sort works in place and would otherwise make the comparison true of any
  // order.
  expect(times).toEqual([...times].sort((a, b) => b - a))
  // A page far beyond the last is an empty one and not an error.
  expect((await page(1e20)).records).toEqual([])
  expect(new Set(records.map(({ fishingStatus }) => fishingStatus))).toEqual(new Set([0, 1, 2]))
})

test('a report opens for its owner alone, and its shared address for everybody', async () => {
  const [{ id, dayIndex }] = (await page(1)).records
  const { data: report } = await owner.get('/v1/ai/getWeatherIndexReport', { id })
  expect(report).toMatchObject({ id, dayIndex, usersId: 10001 })
  expect(report.fishingAdviceData.bite_windows.periods[0].time).toMatch(/^\d\d:00-\d\d:00$/)

  // A stranger gets the same words as for a report that doesn't exist, so the answer doesn't give
  // away that there is one. A guest is stopped earlier, by the sign-in.
  const refused = { code: 500, msg: '报告不存在', data: null }
  expect(await server.angler(10002).get('/v1/ai/getWeatherIndexReport', { id })).toEqual(refused)
  expect((await server.guest.get('/v1/ai/getWeatherIndexReport', { id })).code).toBe(401)

  // Just the path of the address is used, since inject needs no host. The request carries no
  // session, as for anyone who was sent the link.
  const shared = await server.app.inject(`${new URL(report.urlPrefix).pathname}?v=${report.usersId}`)
  expect([shared.statusCode, shared.body]).toEqual([200, expect.stringContaining('钓况解读')])
})

test('the report of a day that is dangerous from hour to hour sends nobody out', async () => {
  const day = '2027-05-21'
  const world = await startTestServer({ now: () => Date.parse(`${day}T10:20:00+08:00`) })
  const { places, reports } = world
  const name = '池塘'
  const placeId = places.add({
    kind: placeKind.spot,
    name,
    position: wgs84(31.9, 117.7),
    address: '',
    about: {},
  })
  // Date.parse of a bare date means midnight UTC, which is 08:00 in China and so before this
  // server's 10:20. The report must still be the newest, as it is picked below as the first of
  // page 1.
  reports.add({
    userId: 10001,
    placeId,
    speciesId: '101',
    method: 't',
    day,
    createdAt: Date.parse(day),
    fishingStatus: 2,
  })
  const li = world.angler(10001)
  const [newest] = (await li.get('/v1/ai/weatherIndexReportPage', { currentPage: 1 })).data.records
  expect(newest).toMatchObject({ address: name, fishingDes: expect.stringContaining('全天不宜出钓') })
  const { data } = await li.get('/v1/ai/getWeatherIndexReport', { id: newest.id })
  // With nothing to recommend, the bite windows and all other sections are absent, not merely
  // empty.
  expect(Object.keys(data.fishingAdviceData)).toEqual(['fishing_outlook', 'risk_reminder'])
  await world.close()
})

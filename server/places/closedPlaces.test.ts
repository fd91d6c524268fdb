import { afterAll, beforeAll, expect, test } from 'vitest'
import { convertCoordinates, wgs84 } from '../../src/base/coordinates'
import { placeKind } from '../../src/shared/placeKind'
import { startTestServer } from '../server.testing'
import { fishingAdvice } from '../world/bite/biteAdvice'
import { biteSituation } from '../world/bite/biteSituation'
import { speciesOfId } from '../world/fish/fish'
import { isClosed } from '../world/geography/banZones'
import { landmarks } from '../world/geography/landmarks'
import { lakes } from '../world/geography/waters'
import { home } from '../world/home'
import { testSky } from '../world/sky/sky.testing'

let server: Awaited<ReturnType<typeof startTestServer>>
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.close())

const lake = (name: string) => lakes.find(each => each.name === name)!.center
const tonganBay = landmarks.find(({ name }) => name === '同安湾')!.position

test.each([
  ['a reservoir', lake('石兜水库'), '2026-10-10', true],
  ['the shore of a lake', lake('筼筜湖'), '2026-10-10', true],
  ['巢湖', lake('巢湖'), '2026-10-10', true],
  ['a lake where anglers are welcome', lake('坂头水库'), '2026-10-10', false],
  ['a bay in its closed season', tonganBay, '2026-05-10', true],
  ['the same afterwards', tonganBay, '2026-10-10', false],
  ['the city beside a closed lake', home, '2026-10-10', false],
  ['长江 at 江阴', wgs84(31.945, 120.25), '2026-10-10', true],
  ['its mouth, to the ministry’s border', wgs84(31.3, 122.24), '2026-10-10', true],
  ['the sea beyond', wgs84(31.3, 122.26), '2026-10-10', false],
  ['the island in its mouth', wgs84(31.65, 121.5), '2026-10-10', false],
  ['黄浦江', wgs84(31.24, 121.49), '2026-10-10', false],
  ['嘉陵江 in spring', wgs84(30.8, 106.1), '2027-04-10', true],
  ['the same in summer', wgs84(30.8, 106.1), '2027-07-01', false],
  ['乌江 at 涪陵 in spring', wgs84(29.7, 107.407), '2027-04-10', true],
  ['the town beside 沱江', wgs84(29.34, 104.77), '2027-04-10', false],
  ['东湖', lake('东湖'), '2026-10-10', true],
])('closed or not: %s', (_, place, day, closed) => {
  expect(isClosed(place, day)).toBe(closed)
})

test('nothing that is told of a closed place invites anybody to fish there', async () => {
  const { position } = server.places.ofKind(placeKind.bridge).find(({ name }) => name === '海沧大桥')!
  const below = server.places.add({ kind: placeKind.spot, name: '桥下', position, address: '', about: {} })
  const ask = async (id: number | string) =>
    (await server.guest.get('/v1/water/spotDetail', { waterSpotId: id })).data
  const spot = await ask(below)
  expect(spot.feedbackTags).toEqual(['禁钓'])
  expect([spot.aiAnalysis, spot.dataAnalysis, spot.dayWeather.suggestion]).toEqual([
    undefined,
    undefined,
    undefined,
  ])

  const neighbours: { id: string; score?: number }[] = (await ask(spot.nearWaterSpotList[0].id))
    .nearWaterSpotList
  expect(neighbours.filter(({ score }) => score === undefined)).toMatchObject([{ id: String(below) }])

  const { lat, lng: lon } = convertCoordinates(position, 'gcj02')
  const index = await server.guest.post('/v1/map/indexData', { lat, lon, fishId: '301', fishingType: 'h' })
  expect(index).toMatchObject({ code: 404, msg: '此处禁钓，请到附近开放的水域垂钓' })

  const gauge = server.places.ofKind(placeKind.levelStation).find(({ name }) => name === '石兜水库水位站')!
  const { data: level } = await server.guest.post('/v1/greatWater/detail', { code: gauge.id, dayType: 7 })
  expect(level.tags).toEqual(['禁钓'])
})

test('on the eve of a closed season the hours end with the day, and the advice says why', () => {
  const species = speciesOfId('301')!
  const [sky, now] = [testSky(tonganBay), new Date('2027-03-31T18:00:00+08:00')]
  const lastDay = biteSituation({ sky, day: '2027-03-31', species, method: 'h', now })!
  for (const { startHour, endHour } of lastDay.windows) expect(endHour).toBeGreaterThan(startHour)
  expect(fishingAdvice(lastDay)).toContain('明天起此处禁钓')
})

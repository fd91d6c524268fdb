/*
 * Checks that a fishing ban is told alike by the geography functions and by the answers of the
 * server. The first half asks `isClosed` and `fishingRuleAt` directly, with a point and a day, and
 * needs no server. The later tests add spots to one shared server and read them back through its
 * routes, so what one test adds is still there for the next. The last test goes back to plain
 * functions and looks at the day before a season begins.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { convertCoordinates, wgs84 } from '../../src/base/coordinates'
import { placeKind } from '../../src/shared/placeKind'
import { startTestServer } from '../server.testing'
import { fishingAdvice } from '../world/bite/biteAdvice'
import { biteSituation } from '../world/bite/biteSituation'
import { speciesOfId } from '../world/fish/fish'
import { fishingRuleAt, isClosed } from '../world/geography/banZones'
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

// Rows stand in pairs where a border matters, in space or in time. The two points at the river's
// mouth differ by 0.02 degrees of longitude, which is about 2 km at this latitude, and the bay and
// 嘉陵江 are asked once within their season and once outside it. A zone that is redrawn or a date
// that is moved should turn just one row of such a pair.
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
  ['岷江 at 乐山, above the reserve', wgs84(29.3, 103.86), '2026-10-10', false],
  ['青海湖', lake('青海湖'), '2026-10-10', true],
])('closed or not: %s', (_, place, day, closed) => {
  expect(isClosed(place, day)).toBe(closed)
})

/** Bridges, dams and towns as maps have them, which our rivers may miss. */
const closedAllYear = `
  宜宾 28.77 104.632, 南溪 28.84 104.99, 江安 28.735 105.07, 泸州 28.885 105.455, 合江 28.812 105.845,
  江津 29.295 106.262, 重庆 29.568 106.592, 长寿 29.815 107.075, 涪陵 29.712 107.385, 万州 30.79 108.4,
  夔门 31.043 109.565, 巫山 31.07 109.885, 巴东 31.045 110.335, 三峡大坝 30.823 111.003, 葛洲坝 30.74 111.272,
  枝城 30.295 111.52, 荆州 30.305 112.215, 石首 29.745 112.4, 嘉鱼 30 113.88, 武汉长江大桥 30.5495 114.2835,
  黄石 30.24 115.09, 九江 29.748 116.015, 安庆 30.505 117.085, 铜陵 30.94 117.78, 芜湖 31.34 118.35,
  南京长江大桥 32.1165 118.738, 润扬大桥 32.21 119.365, 江阴大桥 31.944 120.267, 苏通大桥 31.785 121,
  向家坝 28.64 104.42, 蕨溪 28.92 104.28, 泸州沱江大桥 28.895 105.442, 茅台 27.857 106.37, 赤水 28.592 105.7,
  土城 28.275 106.003, 湖口 29.735 116.21, 都昌 29.25 116.18, 吴城 29.19 116.03, 城陵矶 29.43 113.13,
  岳阳楼 29.386 113.08, 南洞庭湖 28.87 112.55, 鸟岛 36.97 99.88, 布哈河大桥 37.035 99.735,
  襄阳 32.025 112.145, 仙桃 30.385 113.455, 南充 30.785 106.095, 武隆 29.326 107.757, 眉山 30.07 103.855`

test('whoever stands on a water that is closed all year is told, also where it is drawn beside him', () => {
  // The list runs over several lines, so it is split at a comma with whatever space or line break
  // follows; `trim` takes away the break before the first name, which would otherwise become part
  // of the first point.
  for (const point of closedAllYear.trim().split(/,\s+/)) {
    const [name, lat, lng] = point.split(' ')
    // A day in October lies outside the spring seasons, so a river closed only in spring cannot
    // meet the expectation here.
    const [at, day] = [wgs84(Number(lat), Number(lng)), '2026-10-10']
    // A point inside a drawn water passes at once. One that the drawing misses must at least get
    // the rule of the water beside it, and that rule must say the whole year. The name goes along
    // as the message, so a failure tells which town it was.
    if (!isClosed(at, day)) expect(fishingRuleAt(at, day), name).toMatch(/^旁边的.+全年禁渔，/)
  }
})

// The whole text is compared, so the order counts as well: what the river beside the point demands
// comes first, then the rule of the region, joined by a semicolon. 重庆 in summer has both, 成都 only
// the second, 淮河 in spring only the first. Where nothing applies the rule is an empty string, not
// undefined.
test.each([
  ['成都 in spring', 30.67, 104.06, '2028-04-05', '天然水域禁钓至6月30日，只能去养殖鱼塘'],
  ['成都 in summer', 30.67, 104.06, '2028-07-01', '天然水域限一人一竿一线，钩尖不超过两个'],
  [
    '重庆 in summer',
    29.568,
    106.592,
    '2028-07-01',
    '旁边的长江全年禁渔，岸边是否可钓以告示为准；天然水域限一人一竿一线，钩尖不超过两个',
  ],
  ['淮河 at 蚌埠 in spring', 32.955, 117.38, '2028-04-05', '旁边的淮河禁渔至6月30日，岸边是否可钓以告示为准'],
  ['the same in summer', 32.955, 117.38, '2028-07-01', ''],
  ['杭州', 30.25, 120.2, '2028-04-05', ''],
])('the rule that comes before any advice: %s', (_, lat, lng, day, rule) => {
  expect(fishingRuleAt(wgs84(lat, lng), day)).toBe(rule)
})

test('a spot, the index and a pressed point tell the rule of a river beside them', async () => {
  const position = wgs84(30.5525, 114.302)
  const spot = server.places.add({ kind: placeKind.spot, name: '江滩', position, address: '', about: {} })
  // Places are kept in WGS84, but these routes take a point in gcj02; unconverted numbers would
  // mean a spot some hundred metres away.
  const { lat, lng: lon } = convertCoordinates(position, 'gcj02')
  const answers = [
    await server.guest.get('/v1/water/spotDetail', { waterSpotId: spot }),
    await server.guest.post('/v1/map/indexData', { lat, lon, fishId: '101', fishingType: 't' }),
    await server.guest.post('/v1/reGeo', { lat, lon }),
  ]
  for (const { data } of answers) expect(data.fishingRule).toBe('旁边的长江全年禁渔，岸边是否可钓以告示为准')
})

test('nothing that is told of a closed place invites anybody to fish there', async () => {
  const { position } = server.places.ofKind(placeKind.bridge).find(({ name }) => name === '海沧大桥')!
  // The spot gets the very position of the bridge, so it shares whatever ban holds there.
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

  // Asked from the other side: a neighbour of the closed spot must not list it as a place to go.
  // Ids are strings in these answers, hence `String(below)`.
  const { nearWaterSpotList: neighbours } = await ask(spot.nearWaterSpotList[0].id)
  expect(neighbours).not.toContainEqual(expect.objectContaining({ id: String(below) }))

  const { lat, lng: lon } = convertCoordinates(position, 'gcj02')
  const indexOf = (at: object, fishId: string, fishingType: string) =>
    server.guest.post('/v1/map/indexData', { ...at, fishId, fishingType })
  const closed = { code: 404, msg: '此处禁钓，请到附近开放的水域垂钓' }
  expect(await indexOf({ lat, lon }, '301', 'h')).toMatchObject(closed)
  const lake = { lat: 24.477, lon: 118.0945 }
  // The same point is refused for one fish and method and answered for another, with the name of a
  // coast. So the ban goes by the water that the question is about and not by the point alone.
  expect(await indexOf(lake, '101', 't')).toMatchObject(closed)
  expect(await indexOf(lake, '301', 'h')).toMatchObject({ code: 100, data: { coast: expect.any(String) } })

  // A level station at a closed reservoir still answers with its details, but has to carry the
  // tag.
  const gauge = server.places.ofKind(placeKind.levelStation).find(({ name }) => name === '石兜水库水位站')!
  const { data: level } = await server.guest.post('/v1/greatWater/detail', { code: gauge.id, dayType: 7 })
  expect(level.tags).toEqual(['禁钓'])
})

test('on the eve of a closed season the hours end with the day, and the advice says why', () => {
  const species = speciesOfId('301')!
  // The evening before the bay closes: the season covers 1 April, so 31 March is the last day on
  // which anything can be advised.
  const [sky, now] = [testSky(tonganBay), new Date('2027-03-31T18:00:00+08:00')]
  const lastDay = biteSituation({ sky, day: '2027-03-31', species, method: 'h', now })!
  // Hours that ran on past midnight would reach into the closed season. A window written as 22 to
  // 2 would fail here, and so would one that was cut down to nothing.
  for (const { startHour, endHour } of lastDay.windows) expect(endHour).toBeGreaterThan(startHour)
  expect(fishingAdvice(lastDay)).toContain('明天起此处禁钓')
})

/*
 * Asks the map's routes as the app would: base maps, what lies in a region, and names and
 * addresses. All tests share one server, so what one adds is there for those after it. Its clock
 * stands still, which keeps the seasons of the bans the same on whatever day the tests run. Most
 * expectations name real places, so they depend on the geographic data as much as on the code.
 */
import { afterAll, beforeAll, describe, expect, test } from 'vitest'
import { convertCoordinates, gcj02, wgs84 } from '../../src/base/coordinates'
import { haversineMeters } from '../../src/shared/distance'
import { readMapSources } from '../../src/shared/mapSource'
import { placeKind } from '../../src/shared/placeKind'
import { startTestServer } from '../server.testing'

/** 20 May: in the season of the bays, before the one of the lakes ends. */
const now = () => Date.parse('2026-05-20T23:30:00+08:00')
let server: Awaited<ReturnType<typeof startTestServer>>

beforeAll(async () => {
  server = await startTestServer({ now })
})
afterAll(() => server.close())

describe('base maps', () => {
  const own = { name: '我的海图', tileUrl: 'https://charts.example/{z}/{x}/{y}.png', coordinateType: 'wgs84' }
  // Reads the answer with the app's own reader, so a source counts only if the app could use it.
  const sourcesOf = async (caller: typeof server.guest) =>
    readMapSources((await caller.get('/v2/fisherMap/defaultMap')).data)!

  test('the app can read every source, and has a road network for each system of a base map', async () => {
    const { data } = await server.guest.get('/v2/fisherMap/defaultMap')
    const sources = readMapSources(data)!
    // A source that the reader left out would make its list shorter than the answer.
    expect(sources).toHaveLength(data.length)
    // Coordinate systems of the road networks or of the other maps. As sets they compare without
    // regard to order or repeats.
    const systems = (roads: boolean) =>
      new Set(
        sources.filter(source => (source.tileType === 2) === roads).map(source => source.coordinateType),
      )
    expect(systems(true)).toEqual(systems(false))
  })

  test('an added one is its owner’s alone to see, change and delete', async () => {
    const [li, wang] = [server.angler(10001), server.angler(10002)]
    // Its first answer was lost.
    for (const name of ['海图集', own.name])
      expect((await li.post('/v1/fisherMap/saveMap', { ...own, name, draftId: 'chart' })).code).toBe(100)
    // Both requests bore the same draft id, so there is one source, and it has the name of the
    // second.
    const added = (await sourcesOf(li)).filter(source => source.tileUrl === own.tileUrl)
    expect(added).toMatchObject([{ name: own.name }])
    const { id } = added[0]!
    expect((await sourcesOf(wang)).some(source => source.id === id)).toBe(false)

    // To another user the source is as good as missing: neither change nor deletion finds it, and
    // the owner's steps below still work.
    expect((await wang.post('/v1/fisherMap/saveMap', { ...own, id, name: '改名' })).code).toBe(500)
    expect((await wang.get('/v1/fisherMap/deleteMap', { id })).code).toBe(500)
    expect((await li.post('/v1/fisherMap/saveMap', { ...own, id, name: '改名' })).code).toBe(100)
    expect((await sourcesOf(li)).find(source => source.id === id)?.name).toBe('改名')
    expect((await li.get('/v1/fisherMap/deleteMap', { id })).code).toBe(100)
    expect((await sourcesOf(li)).some(source => source.id === id)).toBe(false)
  })

  // One field at a time spoils a source that is otherwise fine: no placeholders, no web address, a
  // path on this server, zooms the wrong way round, and a blank name.
  test.each([
    { tileUrl: 'https://charts.example/tiles.png' },
    { tileUrl: 'javascript:alert({x}{y}{z})' },
    { tileUrl: '/tiles/standard/{z}/{x}/{y}.png' },
    { zoomMin: 9, zoomMax: 3 },
    { name: ' ' },
  ])('%o is refused', async change => {
    expect((await server.angler(10001).post('/v1/fisherMap/saveMap', { ...own, ...change })).code).toBe(500)
  })

  test('a scanned code is an address or a source as JSON, and nothing else', async () => {
    const scan = (content: string) => server.angler(10001).post('/v1/fisherMap/scanCode', { content })
    // A bare address brings no name, so its host stands in. JSON keeps the name it has, and an
    // address without placeholders is refused.
    expect((await scan(own.tileUrl)).data).toMatchObject({ name: 'charts.example', tileUrl: own.tileUrl })
    expect((await scan(JSON.stringify(own))).data).toMatchObject(own)
    expect((await scan('https://example.com')).code).toBe(500)
  })
})

describe('what lies in a region', () => {
  const bay = { minLat: 24.4, maxLat: 24.6, minLon: 118, maxLon: 118.25 }

  test('places come by the asked types, in GCJ-02', async () => {
    const { data } = await server.angler(10001).get('/v1/fisherMap/newMapData', { type: '8,15', ...bay })
    expect(data.map((group: { type: number }) => group.type)).toEqual([8, 15])
    // A spot's sign bears how much was caught there, as that of its catches gives way to it.
    expect(data[0].geoData.some(({ num = 0 }: { num?: number }) => num > 0)).toBe(true)
    const station = data[1].geoData[0]
    expect(station).toMatchObject({ name: '厦门', id: expect.stringMatching(/^\d+$/) })
    // The answer is in GCJ-02 and the expected point in WGS84. The two systems lie hundreds of
    // metres apart in China, so 5 m would not hold if the answer were in the wrong one.
    expect(haversineMeters(gcj02(station.lat, station.lon), wgs84(24.45, 118.067))).toBeLessThan(5)
    expect((await server.guest.get('/v1/fisherMap/newMapData', { type: '8', ...bay })).code).toBe(401)
  })

  test('waters are simpler from afar and closed at any zoom', async () => {
    const lakesAt = async (zoom: number) =>
      (
        await server.angler(10001).get('/v1/waterAreas/queryBox', {
          geomClass: 'area',
          minLat: 30,
          maxLat: 32,
          minLon: 119,
          maxLon: 121,
          zoom,
          limit: 3,
        })
      ).data.features
    const [near, far] = [await lakesAt(12), await lakesAt(7)]
    expect(near[0].properties).toMatchObject({ name: '太湖', geom_class: 'area', area_km2: 2422 })
    expect(near).toHaveLength(3)
    // The first ring of a GeoJSON polygon is its outer shore; others would be islands.
    const ring = (feature: { geometry: { coordinates: number[][][] } }) => feature.geometry.coordinates[0]!
    expect(ring(far[0]).length).toBeLessThan(ring(near[0]).length / 2)
    // GeoJSON wants the first point of a ring again as its last, and simplifying must not lose it.
    expect(ring(far[0])[0]).toEqual(ring(far[0]).at(-1))
  })

  test('a canal that comes in pieces has one sign in a view, wherever that is', async () => {
    // Gives the rounded latitude of each sign. Pieces of the canal without a centre bear none and
    // drop out, so the length of the list is the number of signs.
    const signsIn = async (minLat: number, maxLat: number) => {
      const box = { minLat, maxLat, minLon: 116, maxLon: 122 }
      const question = { geomClass: 'line', ...box, zoom: 7, limit: 60 }
      const { data } = await server.angler(10001).get('/v1/waterAreas/queryBox', question)
      return data.features.flatMap(({ properties }: { properties: { name: string; center_lat?: number } }) =>
        properties.name === '京杭大运河' && properties.center_lat ? [Math.round(properties.center_lat)] : [],
      )
    }
    // The sign moves with the view: at 34 when 29 to 36 is shown, at 31 when only 30 to 32.5 is.
    // One place for the whole canal would lie outside the smaller view.
    expect([await signsIn(29, 36), await signsIn(30, 32.5)]).toEqual([[34], [31]])
  })

  test('far out no water has a sign that would cover a great city', async () => {
    const signsAt = async (zoom: number) => {
      const box = { minLat: 28, maxLat: 34, minLon: 115, maxLon: 122 }
      const question = { geomClass: 'area', ...box, zoom, limit: 80 }
      const { data } = await server.angler(10001).get('/v1/waterAreas/queryBox', question)
      const signs: { name: string; center_lat?: number }[] = data.features.map(
        ({ properties }: { properties: object }) => properties,
      )
      // The type tells two cases apart: "object" is a null centre, so the water is there without a
      // sign, while a water missing from the answer would give "undefined".
      return ['太湖', '鄱阳湖'].map(name => typeof signs.find(sign => sign.name === name)?.center_lat)
    }
    expect(await signsAt(4)).toEqual(['object', 'object'])
    expect(await signsAt(8)).toEqual(['number', 'number'])
  })

  test('a ban holds in its season, by China’s date', async () => {
    const zones = async (box: object) =>
      (await server.guest.get('/v1/banZone/bbox', { zoom: 10, ...box })).data.features.map(
        ({ properties }: { properties: { name: string; isCurrentlyBanned: boolean } }) => [
          properties.name,
          properties.isCurrentlyBanned,
        ],
      )
    const all = { minLat: 20, maxLat: 35, minLng: 110, maxLng: 122 }
    expect(await zones(all)).toContainEqual(['官井洋大黄鱼繁殖保护区', true])
    // The same box cut down to the latitudes 20 to 21 touches no zone, so the region does limit
    // the answer.
    expect(await zones({ ...all, maxLat: 21 })).toEqual([])
  })

  test.each([
    ['the old harbour', 24.441, 118.0829, 100],
    ['the middle of 天竺山', 24.6, 117.905, 404],
    ['the middle of 太湖', 31.2, 120.15, 100],
    ['its island 西山', 31.1, 120.27, 404],
    ['far out at sea', 20, 116, 100],
    ['an atoll beyond the finer coasts', 16.5, 112.3, 100],
    ['the desert beyond them', 39, 83, 404],
  ])('near water or not: %s', async (_, lat, lng, code) => {
    // The points are written in WGS84 but asked in GCJ-02. Unconverted they would be off by
    // hundreds of metres, enough to move a point across a shore.
    const at = convertCoordinates(wgs84(lat, lng), 'gcj02')
    expect((await server.guest.get('/v1/waterAreas/nearestCheck', { lat: at.lat, lon: at.lng })).code).toBe(
      code,
    )
  })
})

describe('names and places', () => {
  test('a search finds places by name, the nearest first', async () => {
    const answer = await server.guest.post('/v1/water/searchKeyword', {
      keyword: '水库',
      lat: 24.8,
      lon: 118.13,
    })
    expect(answer.data[0]).toMatchObject({ name: expect.stringContaining('汀溪水库') })
    // Distances come as text, and as text "10" would sort before "9".
    const distances = answer.data.map((row: { distance: string }) => Number(row.distance))
    expect(distances[0]).toBeLessThan(3)
    expect((await server.guest.post('/v1/water/searchKeyword', { keyword: '没有这个地方' })).data).toEqual([])
  })

  test('waters come in the order of the distances that stand beside them, however far their middles are', async () => {
    const asked = { keyword: '水库', lat: 30.67, lon: 104.06 }
    const { data } = await server.guest.post('/v1/water/searchKeyword', asked)
    const distances = data.slice(0, 10).map((row: { distance: string }) => Number(row.distance))
    // toSorted gives a copy. Sorting in place would compare the list with itself, which holds in
    // any order.
    expect(distances).toEqual(distances.toSorted((a: number, b: number) => a - b))
  })

  test.each(['渔具店', '附近渔具店', '附近的渔具'])(
    '%s finds the shop of the town before those far away',
    async keyword => {
      const kind = placeKind.shop
      const position = wgs84(30.66, 104.07)
      // Runs once for each keyword, so the shared server gets the shop three times. It lies about
      // 9 km from where the search is made.
      server.places.add({ kind, name: '老王钓具', position, address: '成都市渔具市场', about: {} })
      const { data } = await server.guest.post('/v1/water/searchKeyword', { keyword, lat: 30.6, lon: 104 })
      expect(data[0].name).toBe('老王钓具')
      expect(data.length).toBeGreaterThan(1)
    },
  )

  // Each row is a keyword with the name and address expected first. Among them are short names
  // that could mean a province or a city, a city followed by a water, other names of the same
  // water, and districts whose names several cities share.
  test.each([
    ['成都', '成都市', '四川省'],
    ['北京', '北京市', ''],
    ['厦门', '厦门市', '福建省'],
    ['西湖', '西湖', '浙江省杭州市西湖区'],
    ['杭州西湖', '西湖', '浙江省杭州市西湖区'],
    ['朝阳区', '朝阳区', '北京市'],
    ['厦门市思明区', '思明区', '福建省厦门市'],
    ['大连市中山区', '中山区', '辽宁省大连市'],
    ['福建省厦门市', '厦门市', '福建省'],
    ['青海湖', '青海湖', '青海省海南藏族自治州共和县'],
    ['新安江水库', '千岛湖', '浙江省杭州市淳安县'],
    ['海南', '海口市', '海南省'],
    ['吉林', '吉林市', '吉林省'],
    ['哈尔滨松花江', '松花江', '黑龙江省哈尔滨市道里区'],
    ['长江 武汉', '长江', '湖北省武汉市江汉区'],
    ['桂林漓江', '桂江', '广西壮族自治区桂林市象山区'],
  ])('%s is found first under its own name and address', async (keyword, name, address) => {
    // Asked from 厦门, far from most of these places, so a fitting name has to outweigh nearness.
    const { data } = await server.guest.post('/v1/water/searchKeyword', { keyword, lat: 24.48, lon: 118.09 })
    expect(data[0]).toMatchObject({ name, address })
  })

  test('a water comes with the box that shows all of it', async () => {
    const { data } = await server.guest.post('/v1/water/searchKeyword', { keyword: '太湖' })
    // The order is west, south, east, north. Whole degrees are enough to tell the lake's box from
    // that of a part.
    const [west, south, east, north] = data[0].bbox
    expect([west, south, east, north].map(Math.round)).toEqual([120, 31, 121, 32])
  })

  test('of a long water with a city, the map shows the piece that is nearest to the city, if it is near', async () => {
    const of = async (keyword: string) =>
      (await server.guest.post('/v1/water/searchKeyword', { keyword, lat: 24.48, lon: 118.09 })).data
    const [river] = await of('南京长江')
    // One digit of closeTo allows a difference below 0.05 degrees, about 5 km, which singles out
    // the piece at the city.
    expect(river).toMatchObject({ lat: expect.closeTo(32.05, 1), lon: expect.closeTo(118.7, 1) })
    // A piece has no box, as the box of the whole river would lead the map away from the city. The
    // lake below keeps its own.
    expect(river.bbox).toBeUndefined()
    expect((await of('杭州西湖'))[0].bbox).toBeDefined()
    // 太湖 is far from 北京, so nothing is found, rather than the lake without regard to the city
    // named.
    expect(await of('北京太湖')).toEqual([])
  })

  test('a river is as far as its nearest bank', async () => {
    const suzhou = { lat: 31.3, lon: 120.6 }
    const { data } = await server.guest.post('/v1/water/searchKeyword', { keyword: '京杭大运河', ...suzhou })
    expect(Number(data[0].distance)).toBeLessThan(5)
    // The address follows the nearest piece too, so a canal through many cities is told by the one
    // where the asker is.
    expect(data[0].address).toContain('苏州市')
    const onTheWater = { lat: 32.088, lon: 118.718 }
    const found = await server.guest.post('/v1/water/searchKeyword', { keyword: '长江', ...onTheWater })
    // On the water itself the distance is exactly 0, not that to a bank or to the river's middle.
    expect(Number(found.data[0].distance)).toBe(0)
  })

  test('an endless keyword costs no more than a short one', async () => {
    /** The least of some tries, as this machine may have other things to do. */
    const costOf = async (keyword: string) => {
      const tries: number[] = []
      for (let i = 0; i < 5; i++) {
        const started = performance.now()
        const { code } = await server.guest.post('/v1/water/searchKeyword', { keyword })
        tries.push(performance.now() - started)
        // A refusal would be quick as well, so each try has to be answered for its time to count.
        expect(code).toBe(100)
      }
      return Math.min(...tries)
    }
    // The limit is a multiple of this, so it holds on slow machines too. The long keywords are of
    // two kinds: 15,000 words of one character, and one word of 15,000.
    const usual = await costOf('水')
    // A still longer question would be refused as a whole.
    for (const keyword of ['水 '.repeat(15_000), '水'.repeat(15_000)])
      expect(await costOf(keyword)).toBeLessThan(20 * usual)
  })

  test.each([
    [24.4406, 118.1028, '福建省厦门市思明区'],
    [24.2687, 118.1293, '福建省漳州市龙海区镇海角'],
    [24.5559, 118.3798, '福建省厦门市翔安区小嶝'],
    [38.353, 120.907, '山东省烟台市蓬莱区'],
    [21.037, 109.125, '广西壮族自治区北海市海城区'],
    [39.91, 116.41, '北京市东城区'],
    [36.0603, 120.3206, '山东省青岛市市南区'],
    [30.2829, 112.2355, '湖北省荆州市公安县'],
    [31.2, 120.15, '江苏省苏州市吴中区太湖'],
    [32.088, 118.718, '江苏省南京市浦口区长江'],
    [31.3, 121.09, '江苏省苏州市昆山市'],
    [39.5, 90, '新疆维吾尔自治区巴音郭楞蒙古自治州若羌县'],
  ])('%f, %f is in %s', async (lat, lon, start) => {
    const { data } = await server.guest.post('/v1/reGeo', { lat, lon })
    // Only the start is compared, as a spot may follow the district in the full address.
    expect(data.formattedAddress).toMatch(new RegExp(`^${start}`))
    expect(data.cityCode).toBe(`${data.adCode.slice(0, 4)}00`)
  })

  test.each([
    ['台北', 25.04, 121.56, '台北'],
    ['巴黎', 48.85, 2.35, '巴黎'],
    ['the open sea', 20, 116, ''],
    ['a field in France', 47, 3, ''],
  ])('%s lies in no district of the table', async (_, lat, lon, address) => {
    const { data } = await server.guest.post('/v1/reGeo', { lat, lon })
    // Abroad the name of the city is the whole address, and at sea even that is empty. The code
    // stays empty instead of taking that of the nearest district.
    expect(data).toMatchObject({ formattedAddress: address, city: address, district: '', adCode: '' })
  })
})

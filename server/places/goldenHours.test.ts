/*
 * Checks that fish and golden hours agree wherever the app shows them: at a spot, in the index of
 * a point, at a tide station and on the page of a lake. Each test reads the same place through
 * several routes and compares the answers, so no hours are written down here. The clock of the
 * shared server stands still, which keeps answers comparable between calls. Spots and catches that
 * a test adds stay for the tests after it.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { dayMs } from '../../src/base/chinaTime'
import { convertCoordinates, type Wgs84, wgs84 } from '../../src/base/coordinates'
import { placeKind } from '../../src/shared/placeKind'
import { startTestServer } from '../server.testing'
import { isSeaFish } from '../world/fish/fish'
import { waterAt } from '../world/geography/waterAt'
import { lakes } from '../world/geography/waters'
import { tideStations } from '../world/tides/tideStations'
import { nearestFirst } from './placeAnswers'
import { mainFish, shoreNear } from './spotBite'

let server: Awaited<ReturnType<typeof startTestServer>>
beforeAll(async () => {
  // Seven in the morning in China, on the same day that is handed to `mainFish` and `shoreNear`
  // below.
  server = await startTestServer({ now: () => Date.parse('2026-08-10T07:00:00+08:00') })
})
afterAll(() => server.close())

interface Window {
  startHour: number
  endHour: number
}

test('a spot, the index of its main fish and the tide station beside it name the same hours', async () => {
  const station = tideStations.find(({ name }) => name === '厦门')!
  const [spot] = nearestFirst(server.places.ofKind(placeKind.spot), station.position)
  const fish = mainFish(server, spot!.position, '2026-08-10')
  // The index is asked with the method 'h' further down, and the tide station can only agree if
  // the fish is one of the sea.
  expect(isSeaFish(fish)).toBe(true)

  const { data: ofSpot } = await server.guest.get('/v1/water/spotDetail', { waterSpotId: spot!.id })
  const { lat, lng: lon } = convertCoordinates(spot!.position, 'gcj02')
  const { data: index } = await server.guest.post('/v1/map/indexData', {
    lat,
    lon,
    fishId: fish.id,
    fishingType: 'h',
  })
  const { stationNo } = station
  const { data: tides } = await server.guest.post('/v1/tides/getTidesDetail', { stationNo })

  const hours = (windows: Window[]) => windows.map(({ startHour, endHour }) => [startHour, endHour])
  // The index lists its windows in an order of its own, so they are sorted by their start; the
  // lists of the spot and the station are compared as they come and must already run through the
  // day.
  const ofIndex = hours(index.goldenWindowList).toSorted(([a = 0], [b = 0]) => a - b)
  expect(hours(ofSpot.dataAnalysis.goldenWindowList)).toEqual(ofIndex)
  const ofStation = tides.fishingTimeList.map(({ start, end }: { start: number; end: number }) => [
    start,
    end,
  ])
  expect(ofStation).toEqual(ofIndex)
  expect(ofSpot.aiAnalysis.aiAdvice).toMatch(RegExp(`今日${fish.name}首选.*满潮\\d\\d:\\d\\d`))
})

test('a lake has one index for all who look, and its spots speak of one fish, whatever is caught today', async () => {
  const lake = lakes.find(({ name }) => name === '坂头水库')!
  const spots = server.places.ofKind(placeKind.spot).filter(({ position }) => waterAt(position) === lake)
  const ask = () =>
    Promise.all(
      spots.map(async ({ id, position }) => {
        const { lat, lng: lon } = convertCoordinates(position, 'gcj02')
        const { data: water } = await server.guest.get('/v1/water/detail', { waterId: lake.id, lat, lon })
        const { data: spot } = await server.guest.get('/v1/water/spotDetail', { waterSpotId: id })
        const [fish] = /今日.+?首选/.exec(spot.aiAnalysis.aiAdvice)!
        return { index: water.weather.dayIndex, hours: spot.dataAnalysis.goldenWindowList, fish }
      }),
    )
  const before = await ask()
  // With a single spot the two sets below would have size one whatever the server answered.
  expect(before.length).toBeGreaterThan(1)
  expect(new Set(before.map(({ index }) => index)).size).toBe(1)
  expect(new Set(before.map(({ fish }) => fish)).size).toBe(1)
  const { position } = spots[0]!
  // Fifty catches of one species at one spot, all dated today: they must change neither the index
  // nor the hours nor the fish. Catches of the day before do count, as the last test shows.
  for (let fish = 0; fish < 50; fish++)
    server.catches.publish({ userId: 10002, speciesId: '105', position, fishTime: server.now() })
  expect(await ask()).toEqual(before)
})

test('a pond has fish of fresh water, also near the coast, where no tide station sends people to it', async () => {
  // Address and `about` are empty, so of all the details given only the name says that this is a
  // pond.
  const pondAt = (position: Wgs84) =>
    server.places.add({ kind: placeKind.spot, name: '雁滩鱼塘', position, address: '', about: {} })
  const port = tideStations.find(({ name }) => name === '三亚')!.position
  // 0.06 degrees of latitude put the second pond some 6.7 km north of the tide station, near
  // enough to be mistaken for a spot by the sea.
  const [inland, nearCoast] = [wgs84(36.07, 103.87), wgs84(port.lat + 0.06, port.lng)]
  for (const position of [inland, nearCoast]) {
    const { data } = await server.guest.get('/v1/water/spotDetail', { waterSpotId: pondAt(position) })
    // The lookahead forbids any word of a shoreline after the name of the fish.
    expect(data.aiAnalysis.aiAdvice).toMatch(/^今日鲫鱼(?!.*岸线)/)
    expect(data.aiAnalysis).not.toHaveProperty('terrainScore')
  }
  // The very same object comes back: the pond just added nearby is not taken for the shore of this
  // station.
  expect(shoreNear(server, port, '2026-08-10')).toBe(port)
  // Three catches from yesterday are enough to make their species the main fish inland, in place
  // of the one advised above.
  for (let fish = 0; fish < 3; fish++)
    server.catches.publish({
      userId: 10002,
      speciesId: '105',
      position: inland,
      fishTime: server.now() - dayMs,
    })
  expect(mainFish(server, inland, '2026-08-10').id).toBe('105')
})

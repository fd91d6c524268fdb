import { afterAll, beforeAll, expect, test } from 'vitest'
import { placeKind } from '../../src/common/placeKind'
import { startTestServer } from '../testing'

let server: Awaited<ReturnType<typeof startTestServer>>
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.close())

test('spots and bridges tell what today is like there, and which spots are near', async () => {
  const near = { lat: 24.4546, lon: 118.081 }
  for (const kind of [placeKind.spot, placeKind.bridge]) {
    const place = server.places.ofKind(kind)[0]!
    const { data } = await server.guest.get('/v1/water/spotDetail', { waterSpotId: place.id, ...near })
    expect(data).toMatchObject({ name: place.name, cityName: '厦门市', layerDictType: kind })
    expect(data.dataAnalysis.goldenWindowList.length).toBeGreaterThan(0)
    expect(data.dayWeather.temperature.min).toBeLessThan(data.dayWeather.temperature.max)
    const distances = data.nearWaterSpotList.map((spot: { distance: number }) => spot.distance)
    expect(distances).toEqual(distances.toSorted((a: number, b: number) => a - b))
  }
  expect(await server.guest.get('/v1/water/spotDetail', { waterSpotId: 1 })).toMatchObject({ code: 500 })
})

/*
 * Checks what is remembered of a water when it is asked for from another place than the one it was
 * fetched for. fetchWaterDetail takes in a mocked answer, and knownWater then has to give it back
 * without a further one. Preferences must be open, here on a storage in memory, before either is
 * called.
 */
import 'fake-indexeddb/auto'
import { expect, test, vi } from 'vitest'
import { gcj02 } from '../../base/coordinates'
import { apiGet } from '../../net/api'
import { openPreferences } from '../../store/preferences'
import { memoryStorage } from '../../store/storage'
import { fetchWaterDetail, knownWater } from './api'

vi.mock('../../net/api')

test('without a network a river tells of another part only what holds for all of it', async () => {
  await openPreferences(memoryStorage())
  const at = (lat: number, lng: number) => ({
    id: '1',
    placeType: 1,
    name: '长江',
    position: gcj02(lat, lng),
    source: '',
  })
  const [chongqing, nanjing] = [at(29.56, 106.58), at(32.08, 118.72)]
  const geometry = { type: 'MultiLineString', coordinates: [[]] }
  const weather = { temperature: 9 }
  const data = { id: 1, name: '长江', address: '重庆市', tags: ['禁钓', '河流'], weather, geometry }
  vi.mocked(apiGet).mockResolvedValue({ code: 100, data })
  await fetchWaterDetail(chongqing, new AbortController().signal)

  expect((await knownWater(chongqing))?.value).toMatchObject({
    address: '重庆市',
    weather: { temperature: 9 },
  })
  // The id is the same but the position is 南京's: the address, the weather and the tag 禁钓 are gone,
  // and the position is the one asked with.
  const elsewhere = (await knownWater(nanjing))?.value
  expect(elsewhere).toMatchObject({ name: '长江', tags: ['河流'], position: nanjing.position })
  expect([elsewhere?.address, elsewhere?.weather]).toEqual([undefined, undefined])

  // A new id keeps the river's answer out of this part. As a Polygon the water shares its address
  // and weather with the other place, too.
  const [lake, itsShore] = [chongqing, nanjing].map(place => ({ ...place, id: '2' }))
  vi.mocked(apiGet).mockResolvedValue({
    code: 100,
    data: { ...data, geometry: { ...geometry, type: 'Polygon' } },
  })
  await fetchWaterDetail(lake!, new AbortController().signal)
  expect((await knownWater(itsShore!))?.value).toMatchObject({ address: '重庆市', weather })
})

/*
 * Tests the list of favourites: its order, its search and kinds, and what choosing a place does.
 * The raw answer below goes through the real reader, so the tests cover odd entries as well as the
 * model. Each test opens a model of its own in picking mode and waits until its places are loaded.
 */
import { beforeEach, describe, expect, test, vi } from 'vitest'
import { gcj02 } from '../../base/coordinates'
import { listOf } from '../../base/readers'
import { PageLife } from '../../common/PageLife'
import { currentLocation } from '../../location/currentLocation'
import { openPreferences } from '../../store/preferences'
import { memoryStorage } from '../../store/storage'
import { FavouritesModel } from './FavouritesModel'
import { readFollowedPlace } from './followedPlace'

/**
 * Entry 2 has no position and drops out, which is why the counts below come to 3. Entry 3 has its
 * type and latitude as text and must still be read.
 */
const answer = [
  { id: 1, name: '白城礁石', type: 8, description: '思明区', lat: 24.43, lon: 118.1, createTime: 100 },
  { id: 2, name: '没有位置', type: 8 },
  { id: 3, name: 'Reef 渔具', type: '17', lat: '24.5', lon: 118.1, createTime: 300 },
  { id: 4, name: '旧图层', type: 11, typeName: '水闸', lat: 24.44, lon: 118.1, createTime: 200 },
]
vi.mock('../../common/popups/dialogs', () => ({}))
vi.mock('../api', () => ({
  fetchFollowedPlaces: async () => listOf(readFollowedPlace)(answer),
  // Nothing is remembered from an earlier answer, so the places come from the fetch.
  findLastFollowedPlaces: async () => undefined,
}))

describe('the favourites', () => {
  const close = vi.fn()
  const open = async () => {
    // `true` stands for picking: a chosen place closes the page with it instead of opening its own
    // page.
    const model = new FavouritesModel(new PageLife(close), true)
    await vi.waitFor(() => expect(model.places.status).toBe('loaded'))
    return model
  }
  const names = (model: FavouritesModel) => model.visibleFavourites.map(place => place.name)
  beforeEach(() => openPreferences(memoryStorage()))

  test('come newest first, whatever one odd entry holds, and by distance once the user is found', async () => {
    const model = await open()
    // Without a position the wish is kept but has no effect yet: the order stays by time, 300,
    // 200, 100.
    model.sortBy('distance')
    expect(names(model)).toEqual(['Reef 渔具', '旧图层', '白城礁石'])
    const here = gcj02(24.43, 118.1)
    currentLocation.publish({ gcj02: here, wgs84: { ...here, system: 'wgs84' }, isIpLocation: false })
    // The wish now counts without being made again. The user stands at latitude 24.43, so the
    // places at 24.43, 24.44 and 24.5 follow in that order.
    expect(names(model)).toEqual(['白城礁石', '旧图层', 'Reef 渔具'])
  })

  test('are found by name, kind and description; the kinds keep their full counts', async () => {
    const model = await open()
    model.setKeyword('REEF')
    expect(names(model)).toEqual(['Reef 渔具'])
    // The kinds are counted before the search word applies, so all three remain although one place
    // is visible. They come by type number: 8, 11, 17.
    expect(model.categories.map(({ label, count }) => `${label} ${count}`)).toEqual([
      '全部 3',
      '钓点 1',
      '水闸 1',
      '渔具店 1',
    ])
    model.setKeyword('')
    model.selectType(8)
    expect(names(model)).toEqual(['白城礁石'])
  })

  test('hand the chosen place to the map, but none that has no page', async () => {
    const model = await open()
    const ofType = (type: number) => model.visibleFavourites.find(({ placeType }) => placeType === type)!
    // Type 11 yields no map place, so the choice is dropped and the page stays open.
    model.choose(ofType(11))
    expect(close).not.toHaveBeenCalled()
    model.choose(ofType(8))
    expect(close).toHaveBeenCalledWith(
      expect.objectContaining({ id: '1', placeType: 8, source: 'favorite:page' }),
    )
  })
})

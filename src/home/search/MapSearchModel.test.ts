/*
 * Tests the map search from the typed text to what a page can show: results, filter, history and
 * own markers. `type` sets the text of the field and lets time pass, by default 500 ms, which is
 * enough for a search to start. The request for a keyword is replaced by `server`, which notes the
 * words asked for and gives the answer that a test has set. Preferences and model are made anew
 * before a test, so the history starts out empty.
 */
import 'fake-indexeddb/auto'
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest'
import { convertCoordinates } from '../../base/coordinates'
import { PageLife } from '../../common/PageLife'
import { distanceText } from '../../common/units'
import { currentLocation } from '../../location/currentLocation'
import { readMapObject } from '../../objects/mapObject'
import { mapObjects } from '../../objects/mapObjectStore'
import { openPreferences } from '../../store/preferences'
import { beGuest, handRecordsTo } from '../../store/recordOwner'
import { keepSecretsIn, memorySecrets } from '../../store/secrets'
import { session } from '../../store/session'
import { memoryStorage } from '../../store/storage'
import { MapSearchModel } from './MapSearchModel'
import { markerResult } from './ownMarkers'
import { pastSearches } from './pastSearches'
import { type MapSearchResult, readSearchResult } from './searchResult'

const server = vi.hoisted(() => ({
  asked: [] as string[],
  answer: async (_keyword: string): Promise<unknown[]> => [],
}))
// Says yes to the question that `clearSearchHistory` asks before it empties the list.
vi.mock('../../common/popups/dialogs', () => ({ askQuestion: async () => true }))
vi.mock('./api', () => ({
  findLastResults: async () => undefined,
  searchKeyword: (keyword: string) => {
    server.asked.push(keyword)
    return server.answer(keyword)
  },
}))

/**
 * Goes through the real reader, so the tests can write items as raw fields and still get results
 * as the model knows them.
 */
const results = (...items: object[]) => items.map(item => readSearchResult(item)) as MapSearchResult[]

describe('the map search', () => {
  let model: MapSearchModel
  const type = async (text: string, wait = 500) => {
    model.onSearchTextChanged(text)
    await vi.advanceTimersByTimeAsync(wait)
  }
  beforeEach(async () => {
    vi.useFakeTimers()
    await openPreferences(memoryStorage())
    server.asked = []
    server.answer = async () => []
    model = new MapSearchModel(new PageLife())
  })
  afterEach(() => void vi.useRealTimers())

  test('asks once for a burst of typing, and shows the answer to the last words', async () => {
    const answers = new Map<string, (found: unknown[]) => void>()
    server.answer = keyword => new Promise(resolve => answers.set(keyword, resolve))
    // 200 ms are too short for the typing pause, so the next text cancels this search before it
    // starts.
    await type('演', 200)
    await type('演武', 200)
    await type(' 演武大桥 ')
    expect(server.asked).toEqual(['演武大桥'])

    await type('曾厝垵')
    // The later question is answered first. The answer to the earlier one then arrives last and
    // must not replace it.
    answers.get('曾厝垵')?.(results({ id: 2, name: '曾厝垵海堤' }))
    answers.get('演武大桥')?.(results({ id: 1, name: '演武大桥' }))
    await vi.advanceTimersByTimeAsync(0)
    expect(model.found.value?.map(result => result.name)).toEqual(['曾厝垵海堤'])
  })

  test('keeps the words of each account for itself, and those of a guest until somebody signs in', async () => {
    await openPreferences(memoryStorage())
    keepSecretsIn(memorySecrets())
    const signIn = async (id: number) => {
      const signing = session.saveLoginResult({ token: 't', id })
      // The clock moves before the sign-in is awaited, since a timer inside it would otherwise
      // never run out.
      await vi.advanceTimersByTimeAsync(100)
      await signing
      handRecordsTo(String(id))
    }
    await signIn(1)
    await pastSearches.set(['医院'])
    await session.logout()
    expect(model.history).toEqual([])
    await type('派出所')
    expect(model.history).toEqual(['派出所'])
    beGuest()
    await signIn(2)
    // Account 2 gets neither the guest's 派出所 nor the 医院 of account 1.
    expect(model.history).toEqual([])
    await session.logout()
    // The guest's words are gone for the next guest too, once somebody has signed in.
    expect(model.history).toEqual([])
    await signIn(1)
    expect(model.history).toEqual(['医院'])
    await session.logout()
  })

  test('does not ask for one character, and returns to the history when the field is emptied', async () => {
    await type('鱼')
    expect(model.isTooShort).toBe(true)
    server.answer = async () => results({ id: 1, type: 8 })
    await type('鱼排')
    expect(model.found.value).toHaveLength(1)
    // `query` is trimmed, so two blanks count as an empty field, and the results go without a
    // request.
    await type('  ')
    expect(model.found.value).toBeUndefined()
    expect(server.asked).toEqual(['鱼排'])
  })

  test('remembers the last ten words, the newest first and each once', async () => {
    // These are eleven words, 10 to 20, so the last one pushes out 钓点10. Typing 钓点15 again moves
    // it to the front instead of adding it, and the length stays ten.
    for (let number = 10; number < 21; number++) await type(`钓点${number}`)
    await type('钓点15')
    expect(model.history).toHaveLength(10)
    expect(model.history.slice(0, 3)).toEqual(['钓点15', '钓点20', '钓点19'])
    model.removeFromHistory('钓点20')
    expect(model.history[1]).toBe('钓点19')
    await model.clearSearchHistory()
    expect(model.history).toEqual([])
  })

  test('groups the results by kind, those without one last, and filters by them until the next search', async () => {
    // Type 17 comes first in the answer but after type 8 in the filter, which sorts by number. The
    // two items of type 0 have different type names, so their group is called 其他.
    const kinds = [[17], [0, '城市'], [8], [8], [0, '公园']]
    server.answer = async () => results(...kinds.map(([type, typeName], id) => ({ id, type, typeName })))
    await type('钓鱼')
    expect(model.typeGroups.map(({ label, count }) => [label, count])).toEqual([
      ['全部', 5],
      ['钓点', 2],
      ['渔具店', 1],
      ['其他', 2],
    ])
    model.selectType('8')
    expect(model.filteredResults).toHaveLength(2)
    // A new search sets the filter back to 'all', so all five results show instead of two.
    await type('钓鱼人')
    expect(model.filteredResults).toHaveLength(5)
  })

  test('finds own markers with each letter, also while the server is silent or away', async () => {
    const { syncMeta: _, ...blank } = readMapObject({ id: 'blank', centroidLat: 24.4, centroidLon: 118 })!
    // The fake database needs running timers to finish its work, so the markers are added with the
    // real clock.
    vi.useRealTimers()
    const titles = ['南堤', '夜钓', 'Old Pier', '堤外', '堤头', '堤尾', '堤东', '堤西']
    for (const title of titles) await mapObjects.add({ ...blank, id: title, title })
    await mapObjects.add({ ...blank, id: 'noted', title: '某处', description: '旧堤坝旁' })
    vi.useFakeTimers()
    // No time passes before the next check: own markers follow the text itself, not the typing
    // pause, and upper or lower case makes no difference.
    model.onSearchTextChanged('pier')
    expect(model.ownMarkers.map(({ title }) => title)).toEqual(['Old Pier'])

    server.answer = async () => Promise.reject(new Error('网络异常，请稍后重试'))
    await type('堤')
    // Six titles and one description contain 堤, which makes seven; under 'all' only the first five
    // show.
    expect([model.ownMarkers.length, model.shownMarkers.length]).toEqual([7, 5])
    // The marker found only by its description comes after those found by title.
    expect(model.ownMarkers.at(-1)?.title).toBe('某处')
    model.showAllMarkers()
    expect(model.shownMarkers).toHaveLength(7)
    // With no results from the server, 'all' counts the own markers alone.
    expect(model.typeGroups.map(({ label, count }) => [label, count])).toEqual([
      ['全部', 7],
      ['标记', 7],
    ])
  })

  test('lists own markers by their way from the user, in metres while they are near, once that is known', async () => {
    const { syncMeta: _, ...blank } = readMapObject({ id: 'blank', centroidLat: 31.2, centroidLon: 120.5 })!
    vi.useRealTimers()
    for (const [title, centroidLat] of Object.entries({ 太湖东: 31.2003, 太湖西: 31.3 }))
      await mapObjects.add({ ...blank, id: title, title, centroidLat })
    vi.useFakeTimers()
    model.onSearchTextChanged('太湖')
    // No position is known yet, and 太湖西, added last, comes first.
    expect(model.ownMarkers.map(({ title }) => title)).toEqual(['太湖西', '太湖东'])
    const wgs84 = { lat: 31.2, lng: 120.5, system: 'wgs84' } as const
    currentLocation.publish({ wgs84, gcj02: convertCoordinates(wgs84, 'gcj02'), isIpLocation: false })
    const [nearest, next] = model.ownMarkers.map(markerResult)
    // Both markers lie on the user's meridian, where a degree of latitude is about 111 km: 0.0003
    // degrees make 33 m, and 0.1 degrees make 11.1 km.
    expect([nearest!.name, distanceText(nearest!.distance, 'km')]).toEqual(['太湖东', '33 m'])
    expect(distanceText(next!.distance, 'km')).toBe('11.1 km')
  })

  test('says that a search failed, and leaves out what has no place', async () => {
    server.answer = async () => Promise.reject(new Error('网络异常，请稍后重试'))
    await type('断网')
    expect(model.found.message).toBe('网络异常，请稍后重试')
    // Latitude and longitude 0 are read as no place at all, while a latitude given as text becomes
    // a number.
    const [missing, found] = results({ name: '没有位置', lat: 0, lon: 0 }, { lat: '24.4', lon: 118 })
    expect([missing?.position, found?.position?.lat]).toEqual([undefined, 24.4])
  })
})

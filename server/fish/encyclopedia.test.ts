/*
 * Asks a running server about its fish the way the app does, with the app's own readers and in one
 * case its model, so the answers are checked together with what the phone makes of them. The tests
 * share that server and its catches, so they compare figures before and after, or remove what they
 * added. A new phone before each test keeps the app's side apart.
 */
import 'fake-indexeddb/auto'
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { wgs84 } from '../../src/base/coordinates'
import { PageLife } from '../../src/common/PageLife'
import { FishDictionaryModel } from '../../src/fish/dictionary/FishDictionaryModel'
import { isProtected, readFishDetail } from '../../src/fish/fishDetail'
import { readFishDictionary } from '../../src/fish/fishEntries'
import { startAppOnServer } from '../appOnServer.testing'
import { mainFish } from '../places/spotBite'
import { localNamesOf } from '../world/fish/encyclopedia'

const server = await startAppOnServer()
afterAll(() => server.close())
beforeEach(() => server.newPhone())
const li = 10002

const dictionary = async () => readFishDictionary((await server.guest.get('/v1/catch/fishDictData')).data)!
const detailOf = async (fishId: string) =>
  readFishDetail((await server.guest.get('/v1/catch/getFishDetail', { fishId })).data)!
/**
 * The time of creation lies a minute ahead, so that no catch the server holds already comes out
 * newer than this one.
 */
const publish = (speciesId: string, isShared = true) =>
  server.catches.publish({
    userId: li,
    speciesId,
    isShared,
    fishTime: Date.now(),
    createdAt: Date.now() + 60_000,
    position: wgs84(24.385, 118.165),
    photos: [`/files/catch-${speciesId}x1.jpg`],
  })

test('every species has its picture, its own page and something to tell', async () => {
  const { hot, all } = await dictionary()
  // The nine are the eight usual ones and the entry for other fish, which the full list leaves
  // out.
  expect([hot.length, all.length]).toEqual([9, 52])
  for (const { fishId, fishImage } of all) {
    expect((await server.app.inject(fishImage)).headers['content-type']).toBe('image/jpeg')
    const { scientificName, habitat, diet, fishingRelated } = await detailOf(fishId)
    expect([scientificName, habitat, diet, fishingRelated?.releaseSuggestions]).not.toContain(undefined)
  }
})

test.each([
  ['马鲛鱼', '马鲛'],
  ['鲈鱼', '大口黑鲈 海鲈'],
  ['苏眉鱼', '波纹唇鱼'],
  ['松江鲈鱼', '松江鲈'],
  ['野生鲫', '鲫鱼'],
  ['舟山带鱼', '带鱼'],
  // Neither is a carp that may be taken home, nor is every black fish a 黑鱼.
  ['岩鲤鱼', ''],
  ['黑金刚', ''],
])('%s finds %s', async (keyword, names) => {
  const { data } = await server.guest.get('/v1/catch/searchFish', { keyword })
  // The names are joined in the order of the answer, so the order of the finds is checked too. An
  // empty text means that nothing was found.
  expect(data.map(({ fishName }: { fishName: string }) => fishName).join(' ')).toBe(names)
})

test('a fish without a page goes out as another fish, and counts in no record, book or advice', async () => {
  const { hot, all } = await dictionary()
  const { fishId, fishName, fishImage } = hot.at(-1)!
  expect([fishName, all.some(each => each.fishId === fishId)]).toEqual(['其他鱼', false])
  expect((await server.app.inject(fishImage)).headers['content-type']).toBe('image/jpeg')
  for (const keyword of ['黄鳝', '鳗鱼', '倒吊'])
    expect((await server.guest.get('/v1/catch/searchFish', { keyword })).data).toMatchObject([{ fishId }])
  // The phone knows all these names, too, for its search without a network.
  expect(hot.at(-1)!.localCommonNames).toEqual(localNamesOf(fishId))

  const [li, place] = [server.angler(10002), wgs84(24.385, 118.165)]
  const figures = async () => {
    const { fishNum, maxWeight } = (await li.get('/v1/catch/homeData')).data
    // The fixed day makes both calls ask about the same season, so only the catches in between
    // could change the main fish.
    return { fishNum, maxWeight, usual: mainFish(server, place, '2030-01-01').name }
  }
  const before = await figures()
  const caught = { userId: 10002, speciesId: fishId, position: place, fishTime: Date.now(), fishWeight: 300 }
  // So many at one spot would tip its main fish, and raise the angler's number, if they counted at
  // all.
  const ids = Array.from({ length: 300 }, () => server.catches.publish(caught))
  expect(await figures()).toEqual(before)
  expect((await li.get('/v1/catch/getCatchDetail', { id: ids[0]! })).data.fishName).toBe('其他鱼')
  // Later tests use the same server, so the catches go again.
  for (const id of ids) server.catches.remove(id)
})

test('nobody is led to a protected species, and what was caught of one its author alone sees', async () => {
  const { hot, all } = await dictionary()
  const details = await Promise.all(all.map(({ fishId }) => detailOf(fishId)))
  const guarded = details.filter(isProtected)
  // Without this, an empty list would let the loop below pass without checking anything.
  expect(guarded.map(({ fishName }) => fishName)).toContain('中华鲟')
  for (const { fishId = '', fishingRelated, fishCatchNum } of guarded) {
    expect(hot.map(fish => fish.fishId)).not.toContain(fishId)
    expect(fishingRelated).toMatchObject({ baitSelection: [], fishingTips: [], suitableFishingSpots: [] })
    expect(fishCatchNum).toBe(0)
    expect((await server.guest.post('/v1/map/indexData', { fishId, lat: 24.4, lon: 118 })).code).toBe(500)
  }
  // This one is shared, and still it raises no count and is hidden from a guest, while its author
  // can open it.
  const id = String(publish('401'))
  expect((await detailOf('401')).fishCatchNum).toBe(0)
  expect((await server.guest.get('/v1/catch/getCatchDetail', { id })).code).toBe(404)
  expect((await server.angler(li).get('/v1/catch/getCatchDetail', { id })).data.fishName).toBe('中华鲟')
})

test('a species counts and lists the catches that are shared, the newest first', async () => {
  // The count is compared with the one before, as the server may hold catches of this species
  // already. Of the two published next, only the shared one may raise it.
  const before = (await detailOf('314')).fishCatchNum!
  const shared = publish('314')
  publish('314', false)
  const life = new PageLife()
  const model = new FishDictionaryModel(life, '314')
  // The model loads by itself once it is made, so the test waits until its list is there.
  await vi.waitFor(() => expect(model.catches?.status).toBe('loaded'))
  expect(model.detail.value?.fishCatchNum).toBe(before + 1)
  expect(model.catches?.items[0]?.id).toBe(String(shared))
  life.end()
})

import 'fake-indexeddb/auto'
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { wgs84 } from '../../src/base/coordinates'
import { PageLife } from '../../src/common/PageLife'
import { FishDictionaryModel } from '../../src/fish/dictionary/FishDictionaryModel'
import { isProtected, readFishDetail } from '../../src/fish/fishDetail'
import { readFishDictionary } from '../../src/fish/fishEntries'
import { startAppOnServer } from '../appOnServer.testing'

const server = await startAppOnServer()
afterAll(() => server.close())
beforeEach(() => server.newPhone())
const li = 10002

const dictionary = async () => readFishDictionary((await server.guest.get('/v1/catch/fishDictData')).data)!
const detailOf = async (fishId: string) =>
  readFishDetail((await server.guest.get('/v1/catch/getFishDetail', { fishId })).data)!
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
  expect([hot.length, all.length]).toEqual([8, 52])
  for (const { fishId, fishImage } of all) {
    expect((await server.app.inject(fishImage)).headers['content-type']).toBe('image/jpeg')
    const { scientificName, habitat, diet, fishingRelated } = await detailOf(fishId)
    expect([scientificName, habitat, diet, fishingRelated?.releaseSuggestions]).not.toContain(undefined)
  }
})

test('nobody is led to a protected species, and what was caught of one its author alone sees', async () => {
  const { hot, all } = await dictionary()
  const details = await Promise.all(all.map(({ fishId }) => detailOf(fishId)))
  const guarded = details.filter(isProtected)
  expect(guarded.map(({ fishName }) => fishName)).toContain('中华鲟')
  for (const { fishId = '', fishingRelated, fishCatchNum } of guarded) {
    expect(hot.map(fish => fish.fishId)).not.toContain(fishId)
    expect(fishingRelated).toMatchObject({ baitSelection: [], fishingTips: [], suitableFishingSpots: [] })
    expect(fishCatchNum).toBe(0)
    expect((await server.guest.post('/v1/map/indexData', { fishId, lat: 24.4, lon: 118 })).code).toBe(500)
  }
  const id = String(publish('401'))
  expect((await detailOf('401')).fishCatchNum).toBe(0)
  expect((await server.guest.get('/v1/catch/getCatchDetail', { id })).code).toBe(404)
  expect((await server.angler(li).get('/v1/catch/getCatchDetail', { id })).data.fishName).toBe('中华鲟')
})

test('a species counts and lists the catches that are shared, the newest first', async () => {
  const before = (await detailOf('314')).fishCatchNum!
  const shared = publish('314')
  publish('314', false)
  const life = new PageLife()
  const model = new FishDictionaryModel(life, '314')
  await vi.waitFor(() => expect(model.catches?.status).toBe('loaded'))
  expect(model.detail.value?.fishCatchNum).toBe(before + 1)
  expect(model.catches?.items[0]?.id).toBe(String(shared))
  life.end()
})

/*
 * Plays the phone's part against one running server with a fixed clock: li hands over photos, asks
 * for their cards, and shares or withdraws them, while wang is the stranger who must not reach
 * them. handOver uploads a photo, adds it under its hash and returns the card once it is looked
 * at; share sends that card back with changes. The tests share the database, and a user's hash
 * names one card, so a new test needs a hash of its own.
 */
import { createCanvas } from '@napi-rs/canvas'
import { afterAll, afterEach, expect, test, vi } from 'vitest'
import { hourMs } from '../../src/base/chinaTime'
import { drawCatch } from '../samples/catches/drawCatch'
import { photoOf, startTestServer } from '../server.testing'

const now = Date.parse('2026-07-20T10:20:00+08:00')
const server = await startTestServer({ now: () => now })
afterAll(() => server.close())
afterEach(() => {
  vi.unstubAllEnvs()
  vi.unstubAllGlobals()
})
const [li, wang] = [server.angler(10002), server.angler(10003)]

/**
 * In seconds, as a card tells the hour: twenty hours before now is 14:20 on 19 July.
 */
const yesterday = now / 1000 - 20 * 3600
/** 白城, where it was taken, in GCJ-02. */
const photographed = { lon: 118.1045, lat: 24.4305, fishTime: yesterday }

/** Brings a photo up to its card. */
async function handOver(hash: string, photo = photoOf('301'), notes: object = photographed) {
  const picList = [await li.upload(photo, { uploadId: hash, ...notes })]
  const [{ id }] = (await li.post('/v1/catch/saveChat', { picList, hashList: [hash] })).data
  // The look runs in the background, so the card is asked for again until its status is 2, ready.
  return vi.waitFor(async () => {
    const [card] = (await li.get('/v1/catch/getChat', { ids: id })).data
    expect(card.status).toBe(2)
    return card
  })
}
/**
 * Null becomes an empty string and undefined fields fall out, so a card's fishTime of null is sent
 * as an empty value.
 */
const share = (card: object, more: object = {}) =>
  li.get(
    '/v1/catch/shareChat',
    JSON.parse(JSON.stringify({ ...card, ...more }), (_, value) => value ?? ''),
  )

test('a photo becomes one catch of the hour and place at which it was taken, hidden unless the angler shows it', async () => {
  const card = await handOver('a')
  expect(card).toMatchObject({
    fishName: '黑鲷',
    fishLengthEs: true,
    fishTime: yesterday,
    cityName: '厦门市',
  })
  expect((await li.get('/v1/catch/verifyHash', { hash: 'a' })).data).toBe(false)
  // Others see its address with the catch, and may have hoped to learn more by it.
  const [asked] = (await wang.post('/v1/catch/saveChat', { picList: [card.fishPic], hashList: ['a'] })).data
  // Hashes are unique per user and the notes are kept by user and picture, so the same photo gives
  // wang a card of his own without place or hour.
  expect([asked.fishPic, asked.lat, asked.fishTime]).toEqual([card.fishPic, undefined, null])

  // The hour goes out in milliseconds here and must still come back in seconds below. Species 101
  // isn't the one the card named, so recognised is 0; the second share keeps the card's species,
  // changes the same catch and makes it 1.
  const { catchRecordId: id } = (await share(card, { fishTime: yesterday * 1000, fishId: '101' })).data
  const detail = async () => (await li.get('/v1/catch/getCatchDetail', { id })).data
  expect(await detail()).toMatchObject({ recognised: 0, fishLengthEs: true })
  expect((await share(card, { fishLengthEs: false })).data.catchRecordId).toBe(id)
  expect(await detail()).toMatchObject({ recognised: 1, fishLengthEs: false })
  expect((await li.get('/v1/catch/verifyHash', { hash: 'a' })).data).toBe(true)
  const [own, foreign] = await Promise.all(
    [li, wang].map(async viewer => (await viewer.get('/v1/catch/getCatchDetail', { id })).data),
  )
  expect(own).toMatchObject({ fishTime: yesterday, address: card.address, addressOpen: 0 })
  expect(JSON.stringify(foreign)).not.toMatch(/"lat"|"address"|adName/)

  const other = await handOver('b')
  const shown = (await share(other, { addressOpen: 1 })).data.catchRecordId
  expect((await wang.get('/v1/catch/getCatchDetail', { id: shown })).data).toMatchObject({
    address: card.address,
  })
  // This draft number belongs to no catch and the edits name nothing, yet addressOpen 0 has to
  // hide the place that the first share showed.
  await share(other, { addressOpen: 0, draftId: 'on another phone', edits: '{}' })
  expect((await wang.get('/v1/catch/getCatchDetail', { id: shown })).data).not.toHaveProperty('lat')
  // Whoever deletes the catch can begin anew with its photo.
  await li.get('/v1/catch/delete', { catchId: id })
  expect((await li.get('/v1/catch/verifyHash', { hash: 'a' })).data).toBe(false)
})

// The title also serves as the hash, which gives each row a fresh card. For the same fish 0.9 is
// enough for a name and 0.5 is not.
test.each([
  ['a sure one', 'Acanthopagrus schlegelii', 0.9, '黑鲷'],
  ['a guess stays open', 'Acanthopagrus schlegelii', 0.5, undefined],
  ['so does a protected one, however sure', 'Bahaba taipingensis', 0.99, undefined],
])('card and form name the fish on a photo alike: %s', async (hash, scientificName, score, name) => {
  vi.stubEnv('FISH_SERVICE', 'http://fish.test')
  vi.stubGlobal('fetch', async () => Response.json([{ scientificName, score }]))
  const card = await handOver(hash)
  const [offered] = (await li.post('/v1/catch/identifyFishUrl', { url: card.fishPic })).data
  expect([card.fishName, offered.isClear]).toEqual([name, name !== undefined])
})

test('a photo that bears its place goes to no outside service, from the card nor from the form', async () => {
  vi.stubEnv('FISH_SERVICE', 'http://fish.test')
  const service = vi.fn(async () => Response.json([]))
  vi.stubGlobal('fetch', service)
  const card = await handOver('watermark_1')
  const { data } = await li.post('/v1/catch/identifyFishUrl', { url: card.fishPic })
  expect([card.fishName, data[0].fishName]).toEqual(['黑鲷', '黑鲷'])
  expect(service).not.toHaveBeenCalled()
})

test('a photo of a catch from the form is known, until it is taken off', async () => {
  const { lat, lon } = photographed
  const save = (more: object) => li.post('/v1/catch/save', { fishId: '301', lat, lon, draftId: 'f', ...more })
  const known = () =>
    Promise.all(['e', 'f'].map(async hash => (await li.get('/v1/catch/verifyHash', { hash })).data))
  const photos = [await li.upload(drawCatch('301', 8)), await li.upload(drawCatch('301', 9))]
  await save({ fishList: photos, hashList: ['e', 'f'] })
  expect(await known()).toEqual([true, true])
  // Sent under the same draft number, this changes the catch. Its first photo is gone, so
  // noteCatch deletes the row of 'e'; the row of 'f' stays, as its picture does.
  await save({ fishList: photos.slice(1), hashList: [''] })
  expect(await known()).toEqual([false, true])
})

test('whoever withdraws a card withdraws its catch, but not one that the form or his other phone has published', async () => {
  const card = await handOver('g')
  const { lat, lon } = photographed
  const published = { fishId: '301', lat, lon, draftId: 'g', content: '退潮头一条' }
  // The card already has the hash 'g', so noteCatch marks that row as in the form instead of
  // adding one. From then on sharing hands back the catch unchanged, and withdrawing leaves it
  // alone.
  await li.post('/v1/catch/save', { ...published, fishList: [card.fishPic], hashList: ['g'] })
  const { data } = await share(card, { content: '' })
  expect(server.catches.find(Number(data.catchRecordId), server.users.find(10002))).toMatchObject({
    content: '退潮头一条',
  })
  expect((await li.get('/v1/catch/cancelChat', { id: card.id })).data).toEqual({
    catchRecordId: data.catchRecordId,
    stoneDes: '这张照片的渔获已发布，不会取消',
  })
  const detail = async (id: string) => (await li.get('/v1/catch/getCatchDetail', { id })).data
  expect(await detail(data.catchRecordId)).toMatchObject({ content: '退潮头一条' })

  const saved = await handOver('h')
  const { catchRecordId } = (await share(saved, { draftId: 'on one phone' })).data
  // A draft number that doesn't lead to this card's catch counts as another phone's, so the catch
  // stays until the withdrawal comes with the number it was shared under.
  await li.get('/v1/catch/cancelChat', { id: saved.id, draftId: 'on another phone' })
  expect(await detail(catchRecordId)).toBeTruthy()
  await li.get('/v1/catch/cancelChat', { id: saved.id, draftId: 'on one phone' })
  expect(await detail(catchRecordId)).toBeNull()
  expect((await share(saved)).code).toBe(404)
})

test('a card whose answer was lost adds no second catch, though its photo was exchanged on another phone since', async () => {
  const { catchRecordId: id } = (await share(await handOver('i'), { draftId: 'i' })).data
  const { lat, lon } = photographed
  const fishList = [await li.upload(drawCatch('301', 9))]
  // Exchanging the photo deletes the card of 'i', so the next handOver gets a new one without a
  // catch, and the draft number alone leads back.
  await li.post('/v1/catch/save', { id, fishId: '301', lat, lon, fishList, hashList: ['j'] })
  expect((await share(await handOver('i'), { draftId: 'i' })).data).toMatchObject({ catchRecordId: id })
})

test('what no photo tells is left to the angler, and nothing is saved without species and place', async () => {
  const card = await handOver('c', createCanvas(400, 300).toBuffer('image/jpeg'), {})
  expect([card.fishId, card.fishLength, card.address, card.fishTime]).toEqual([
    undefined,
    undefined,
    undefined,
    null,
  ])
  // Place without species, then species without place: both are refused. Once both are there, a
  // missing hour is not: the catch gets the server's present time.
  expect((await share(card, photographed)).msg).toBe('请选择鱼种')
  expect((await share(card, { fishId: '101' })).msg).toBe('请选择位置')
  const { lat, lon } = photographed
  const { data } = await share(card, { fishId: '101', lat, lon, fishTime: '' })
  expect(server.catches.find(Number(data.catchRecordId))?.fishTime).toBe(now)
})

test('a withdrawn card is gone, and nobody reaches that of another', async () => {
  const { id } = await handOver('d')
  expect((await wang.get('/v1/catch/getChat', { ids: id })).data).toEqual([])
  await wang.get('/v1/catch/cancelChat', { id })
  expect((await li.get('/v1/catch/getChat', { ids: id })).data).toHaveLength(1)
  await li.get('/v1/catch/cancelChat', { id })
  expect((await li.get('/v1/catch/getChat', { ids: id })).data).toEqual([])
})

test('species are offered by what the angler has caught and by what the city catches', async () => {
  const caught = { userId: 10002, position: server.places.all()[0]!.position, fishTime: now - hourMs }
  // Enough to put 206 ahead of whatever else li has caught by now.
  for (let i = 0; i < 500; i++) server.catches.publish({ ...caught, speciesId: '206' })
  const { historyLog, historyCity } = (await li.get('/v1/catch/historyFishLog', { cityCode: '350200' })).data
  expect(historyLog[0]).toMatchObject({ fishName: '军鱼', fishLength: 32, maximumLength: 70 })
  expect(historyCity.length).toBeGreaterThan(3)
})

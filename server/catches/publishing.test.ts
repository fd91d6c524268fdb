/*
 * Sends catches to a test server through its routes, mostly with li as the author and wang as the
 * one who looks on. All tests share that server and its sample world, so catches pile up, and a
 * test finds its own with `newest()` or compares with an earlier count. The order matters: li is
 * banned in one test and stays so, and the tests after it save through other anglers. The server's
 * time stands still except where a test raises `gone`.
 */
import { createCanvas } from '@napi-rs/canvas'
import { afterAll, beforeAll, expect, test, vi } from 'vitest'
import { dayMs, hourMs } from '../../src/base/chinaTime'
import { convertCoordinates } from '../../src/base/coordinates'
import { changedDraft } from '../../src/catches/drafts/changedDraft'
import { publishedCatch, readPublishedCatch } from '../../src/catches/drafts/publishedCatch'
import { formFields } from '../../src/catches/drafts/sentFields'
import { serverCode } from '../../src/shared/serverCode'
import { Caller, photoOf, startTestServer } from '../server.testing'

const now = Date.parse('2026-07-20T10:20:00+08:00')
const spotId = 8031

/** Milliseconds that have gone by since. */
let gone = 0
let server: Awaited<ReturnType<typeof startTestServer>>
let li: Caller
let wang: Caller
beforeAll(async () => {
  // `gone` is read anew at each call, so raising it moves the running server's clock.
  server = await startTestServer({ now: () => now + gone })
  li = server.angler(10002)
  wang = server.angler(10003)
  await server.fishUntilNow()
})
afterAll(() => server.close())

/**
 * The uploader matters, as a picture belongs to whoever sent it: deleting a catch removes its
 * author's pictures and leaves those of others.
 */
const upload = (jpeg: Uint8Array = createCanvas(60, 40).toBuffer('image/jpeg'), by = li) => by.upload(jpeg)

/**
 * The fields as a phone sends them, with the spot's position in gcj02. `changes` come last and so
 * replace any default. A photo of li's is uploaded on each call, even where `changes` brings its
 * own `fishList`.
 */
async function form(changes: object = {}) {
  const { lat, lng } = convertCoordinates(server.places.find(spotId)!.position, 'gcj02')
  return {
    fishId: '101',
    lat,
    lon: lng,
    address: '',
    addressOpen: 1,
    shareFriends: 1,
    release: 0,
    fishTime: now - 50 * hourMs,
    fishWeight: 0.64,
    fishLength: 21,
    content: '蚯蚓钓的',
    fishList: await upload(),
    ...changes,
  }
}

/**
 * These are functions so that each call reads the server's present state, not that of when the
 * file was loaded.
 */
const own = () => server.catches.ownOf(server.users.find(10002)!)
const at = () => server.catches.atPlace(spotId)

test('a catch counts at its spot on the day on which it was made, and once, however often the phone sends it', async () => {
  const before = at().count()
  const sent = await form({ draftId: 'a' })
  const answers = [await li.post('/v1/catch/save', sent), await li.post('/v1/catch/save', sent)]
  expect(answers.map(({ code }) => code)).toEqual([100, 100])
  // The shared `draftId` turns the second save into a change of the first catch, so two successes
  // add one.
  expect(at().count()).toBe(before + 1)
  // 50 hours before 10:20 on 20 July is 08:20 on 18 July, China time, so the catch counts under
  // that day and not the day it was sent.
  expect(own().onDay('2026-07-18')).toMatchObject([{ fishWeight: 0.64, fishLength: 21, content: '蚯蚓钓的' }])
})

test('the author’s other phone learns which of his photos bear a stamp, and nobody else', async () => {
  // The same blank canvas as the other photo; its upload id is what marks it as stamped.
  const stamped = await li.upload(createCanvas(60, 40).toBuffer('image/jpeg'), { uploadId: 'watermark_1' })
  await li.post('/v1/catch/save', await form({ fishList: [await upload(), stamped], fishTime: now }))
  const { id } = newest()
  const known = async (by: Caller) => (await by.get('/v1/catch/getCatchDetail', { id })).data.stampedList
  expect([await known(li), await known(wang)]).toEqual([[stamped], []])
})

test('an edit changes what it tells, for its author only, and his own photos go with his catch', async () => {
  // The first photo is li's, the second wang's. Once li deletes the catch, his own answers with
  // 404 while wang's can still be fetched.
  const fishList = [await upload(), await upload(undefined, wang)]
  const hidden = { addressOpen: 0, recognised: 0, fishWeightEs: true }
  const sent = await form({ draftId: 'b', ...hidden, fishTime: now, fishList })
  await li.post('/v1/catch/save', sent)
  const made = newest()
  expect(made.fishWeightEs).toBe(true)
  const { data: told } = await li.get('/v1/catch/getCatchDetail', { id: made.id })
  expect(told.recognised).toBe(0)
  // Goes the way of a phone's edit: the server's answer is read as a published catch, changed, and
  // turned back into form fields, with `edits` telling when the content was changed.
  const edit = formFields({ ...readPublishedCatch(told)!, content: '路亚', edits: { content: now } })
  expect((await wang.post('/v1/catch/save', edit)).msg).toBe('只能编辑自己的渔获')
  expect((await li.post('/v1/catch/save', edit)).code).toBe(100)
  const edited = newest()
  // Spreading `made` first demands that all but the content stayed as it was. The place is
  // compared separately below, where its position need only be there.
  expect(edited).toMatchObject({ ...made, content: '路亚', place: expect.anything() })
  expect(edited.place).toMatchObject({ ...made.place, position: expect.anything() })

  const statusOf = async (url: string) => (await server.app.inject(url)).statusCode
  const pictures = () => Promise.all(told.picList.map(statusOf))
  expect(await pictures()).toEqual([200, 200])
  await li.get('/v1/catch/delete', { catchId: made.id })
  expect(await pictures()).toEqual([404, 200])
})

/**
 * Finds the catch just saved only if none was caught later, so tests that use it send `fishTime:
 * now` instead of the form's 50 hours ago. Tests further up can use it too, as their bodies run
 * after the whole file has been evaluated.
 */
const newest = () => own().list({ order: 'lastCaught' })[0]!
/** What others read of a catch. */
const toldOthers = async (id: number) =>
  JSON.stringify((await wang.get('/v1/catch/getCatchDetail', { id })).data)

test('what was hidden, taken off or deleted stays so, also when a phone of an older version repeats itself', async () => {
  const fishList = [await upload(), await upload()]
  const sent = await form({ draftId: 'c', fishTime: now, address: '北礁', fishList })
  await li.post('/v1/catch/save', sent)
  const { id, photos } = newest()
  // Without a draft id and with the catch's own, this is saved as an edit, whereas `sent` stays
  // the phone's first message.
  const edit = { ...sent, draftId: undefined, id }
  expect(await toldOthers(id)).toContain('北礁')
  await li.post('/v1/catch/save', { ...edit, addressOpen: 0, content: '路亚', fishList: [fishList[0]] })
  // The first message once more, with the place open and both photos. Neither the place nor the
  // second photo may come back.
  await li.post('/v1/catch/save', sent)
  expect(await toldOthers(id)).not.toMatch(/北礁|"lat/)
  expect((await server.app.inject(photos[1]!)).statusCode).toBe(404)
  // A millisecond later an edit sends both photos again: its new content is taken, yet the photo
  // that was taken off stays off.
  gone++
  await li.post('/v1/catch/save', { ...edit, addressOpen: 0, content: '沙蚕' })
  expect(newest()).toMatchObject({ id, content: '沙蚕', photos: [photos[0]] })
  await li.get('/v1/catch/delete', { catchId: id })
  expect((await li.post('/v1/catch/save', sent)).msg).toBe('渔获已删除')

  // The server has never seen draft `d`. Its deletion must be remembered all the same, so that a
  // save that arrives afterwards is refused.
  await li.get('/v1/catch/delete', { catchId: '', optionId: '', draftId: 'd' })
  expect((await li.post('/v1/catch/save', { ...sent, draftId: 'd' })).msg).toBe('渔获已删除')
})

test('a catch that was taken for a protected fish is shared once its species is put right, if its author wanted that', async () => {
  // Each pair is the author's wish to share and the code that others get after the correction.
  // Before it, they get 404 in both cases.
  for (const [shareFriends, code] of [
    [1, 100],
    [0, 404],
  ]) {
    await li.post('/v1/catch/save', await form({ fishId: '405', shareFriends, fishTime: now }))
    const { id } = newest()
    const seenByOthers = () => wang.get('/v1/catch/getCatchDetail', { id })
    expect((await seenByOthers()).code).toBe(404)
    const { data } = await li.get('/v1/catch/getCatchDetail', { id })
    expect(data.isPrivate).toBe(true)
    const published = readPublishedCatch(data)!
    const fish = { fishId: '303', fishName: '黄鳍鲷', fishImage: '' }
    await li.post('/v1/catch/save', formFields({ ...published, fish, edits: { fish: now } }))
    expect((await seenByOthers()).code).toBe(code)
    await li.get('/v1/catch/delete', { catchId: id })
  }
})

test('a place that is hidden stays so, also when the server’s clock was ahead for a while', async () => {
  // Only `Date` is held still; real timers go on, so requests can still finish.
  vi.useFakeTimers({ toFake: ['Date'], now })
  await li.post('/v1/catch/save', await form({ fishTime: now, address: '北礁' }))
  const { id } = newest()
  // An edit time a week ahead, written straight into the database along with a shown place.
  // Compared by time alone, a hiding made today would seem older than this and be lost. The loop
  // restores this state before each way of hiding.
  const ahead = JSON.stringify({ showLocation: now + 7 * dayMs })
  for (const hide of [
    async () => {
      const { data } = await li.get('/v1/catch/getCatchDetail', { id })
      return formFields(changedDraft(readPublishedCatch(data)!, { showLocation: false }))
    },
    // Phones of today don't know the times.
    async () => ({ ...(await form({ fishTime: now, addressOpen: 0 })), id }),
  ]) {
    server.database.run('UPDATE catches SET edits = ?, is_place_hidden = 0 WHERE id = ?', ahead, id)
    expect(await toldOthers(id)).toContain('北礁')
    await li.post('/v1/catch/save', await hide())
    expect(await toldOthers(id)).not.toContain('北礁')
  }
  vi.useRealTimers()
})

test('where an answer doesn’t tell who may see a catch, the phone’s word holds, else nobody sees it', () => {
  const answer = { id: 7, fishId: '101' }
  const known = { showLocation: true, isShared: true }
  expect(publishedCatch(known)(answer)).toMatchObject(known)
  expect(publishedCatch()(answer)).toMatchObject({ showLocation: false, isShared: false })
  // What the answer does tell goes before what the phone knew: `addressOpen: 0` hides the place,
  // while `isShared`, which the answer leaves out, is kept.
  expect(publishedCatch(known)({ ...answer, addressOpen: 0 })).toMatchObject({
    ...known,
    showLocation: false,
  })
})

test('a photo that the server has lost is asked for again', async () => {
  // The path looks like that of an upload, but nothing was uploaded there.
  const sent = await form({ draftId: 'e', fishList: '/files/0123456789abcdef01234567.jpg' })
  expect((await li.post('/v1/catch/save', sent)).code).toBe(serverCode.photosMissing)
})

test('nobody publishes without a photo, a species and a place, or while banned', async () => {
  const save = async (changes: object) => (await li.post('/v1/catch/save', await form(changes))).msg
  expect(await save({ fishList: 'https://else.example.com/x.php' })).toBe('请先上传渔获图片')
  expect(await save({ fishId: '999' })).toBe('请选择鱼种')
  expect(await save({ lat: '' })).toBe('请选择位置')
  // Comes last because `admitNew` runs before the fields are read: with an earlier ban, its
  // message would hide the three refusals above.
  server.anglers.silence(10002, 'banned')
  expect(await save({})).toBe('您已被封禁，暂时不能发布渔获')
})

test('who is banned may still hide his place, end sharing and take off photos, and nothing else', async () => {
  const [catcher, told] = [10004, { fishTime: now, address: '北礁' }]
  const zhao = server.angler(catcher)
  const fishList = [await upload(undefined, zhao), await upload(undefined, zhao)]
  await zhao.post('/v1/catch/save', await form({ ...told, fishList }))
  const known = () => server.catches.ownOf(server.users.find(catcher)!).list({ order: 'lastCaught' })[0]!
  const { id } = known()
  const change = async (changes: Parameters<typeof changedDraft>[1]) => {
    // Puts each change a second after the one before on the server's clock.
    gone += 1000
    const { data } = await zhao.get('/v1/catch/getCatchDetail', { id })
    return (await zhao.post('/v1/catch/save', formFields(changedDraft(readPublishedCatch(data)!, changes))))
      .code
  }
  vi.useFakeTimers({ toFake: ['Date'], now })
  server.anglers.silence(catcher, 'banned')
  expect(await change({ photos: fishList.slice(1) })).toBe(100)
  expect(await change({ content: '加微信' })).toBe(500)
  expect(await toldOthers(id)).toContain('北礁')
  // Whatever else he changes with it.
  expect(await change({ showLocation: false, content: '加微信' })).toBe(500)
  // The 500 was for the content; the hiding that came in the same request has taken effect
  // nonetheless.
  expect(await toldOthers(id)).not.toMatch(/北礁|"lat/)
  expect(await change({ showLocation: true })).toBe(500)
  expect(await change({ photos: [...fishList] })).toBe(500)
  // Nothing of the refused changes has got through: the first words, the one remaining photo and
  // the hidden place are all as they were.
  expect(known()).toMatchObject({ content: '蚯蚓钓的', photos: fishList.slice(1), showLocation: false })
  expect(await change({ isShared: false })).toBe(100)
  expect((await wang.get('/v1/catch/getCatchDetail', { id })).code).toBe(404)
  vi.useRealTimers()
})

test('an uploaded photo brings up its species, and one without a fish none', async () => {
  // The address names a host before the path, and the server still recognises its own picture by
  // it.
  const ask = async (jpeg?: Uint8Array) =>
    wang.post('/v1/catch/identifyFishUrl', { url: `http://host${await upload(jpeg, wang)}` })
  const { data } = await ask(photoOf('301'))
  expect(data[0]).toMatchObject({ fishId: '301', fishName: '黑鲷', maximumLength: expect.any(Number) })
  // A blank canvas is a picture that exists but shows no fish, so the answer is an empty list and
  // not a refusal.
  expect((await ask()).data).toEqual([])
})

test('whoever has published all that he may in a day still hides, changes and deletes', async () => {
  const { id: userId } = server.users.arrive('phone', '13900000077').user
  const person = new Caller(server, server.users.startSession(userId))
  const sent = await form({ fishList: [await upload(undefined, person)] })
  const save = async (more: object) => (await person.post('/v1/catch/save', { ...sent, ...more })).code
  for (const draftId of ['a', 'b']) expect(await save({ draftId })).toBe(100)
  const user = server.users.find(userId)!
  const [first = 0, second = 0] = ['a', 'b'].map(draftId => server.catches.idOfDraft(user, draftId)!)
  // The two saved drafts have already been counted, so starting at 2 adds 498 entries and makes
  // 500. The third draft would be the 501st and is turned away.
  for (let i = 2; i < 500; i++) server.door.enter('catch', { userId, ip: '127.0.0.1' })(0)
  expect(await save({ draftId: 'c' })).toBe(serverCode.tooOften)

  const edits = { showLocation: now + gone }
  // An id makes this a change, which never reaches `admitNew`, so the used-up allowance doesn't
  // matter.
  expect(await save({ id: first, addressOpen: 0, edits: JSON.stringify(edits) })).toBe(100)
  // The id here is the catch's number as text. It matches no draft, so the route reads it as a
  // whole number instead.
  const catches = JSON.stringify([{ id: String(second), edits }])
  expect((await person.post('/v1/catch/hideAgain', { catches })).code).toBe(100)
  for (const id of [first, second])
    expect((await wang.get('/v1/catch/getCatchDetail', { id })).data.lat).toBeUndefined()
  expect((await person.get('/v1/catch/delete', { catchId: second })).code).toBe(100)
})

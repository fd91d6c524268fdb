/*
 * Sends photos through a test server and checks what is kept, who gets the same address again and
 * when a photo is removed. An upload takes two steps: pass fetches a token with its policy, and
 * upload sends both with the file. All tests but the one that moves the database share one server
 * and one clock. That clock only moves forward, so each test fetches its passes afresh.
 */
import { copyFileSync, existsSync, mkdtempSync, renameSync, rmSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createCanvas } from '@napi-rs/canvas'
import { imageSize } from 'image-size'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { dayMs } from '../../src/base/chinaTime'
import { databaseFile } from '../database'
import { startTestServer } from '../server.testing'

let clock = Date.parse('2026-06-01T08:00:00+08:00')
let server: Awaited<ReturnType<typeof startTestServer>>
beforeAll(async () => {
  // The data lie in a file here, so the removal of unused photos gets their names through the
  // drawing office and not from this process's memory.
  const dataFolder = mkdtempSync(join(tmpdir(), 'pictures-'))
  server = await startTestServer({ now: () => clock, dataFolder })
})
afterAll(() => server.close())

const photo = createCanvas(900, 600).toBuffer('image/jpeg')

/**
 * The default is looked up at each call, when beforeAll has already set the server.
 */
async function pass(caller = server.guest) {
  return (await caller.get('/v1/getUpToken/users', { fileName: 'test' })).data
}

/**
 * The text fields go before the file, because the server looks at them as soon as it reaches the
 * file.
 */
function upload(
  { authorization, policy }: { authorization: string; policy: string },
  file: Uint8Array,
  uploadId?: string,
) {
  const form = new FormData()
  if (uploadId) form.append('uploadId', uploadId)
  form.append('authorization', authorization)
  form.append('policy', policy)
  form.append('file', new Blob([new Uint8Array(file)]), '../x.jpg')
  return server.app.inject({ method: 'POST', url: '/upload', payload: form })
}

test('a picture is kept without its position, and given in the sizes that the app asks for', async () => {
  // Put in right after the two bytes that open a JPEG, where metadata stands.
  const exif = Buffer.from('ffe1001045786966000047505320323420', 'hex')
  const tagged = Buffer.concat([photo.subarray(0, 2), exif, Buffer.alloc(1), photo.subarray(2)])
  const given = await pass()
  // A whole address would have to know whether the browser speaks https.
  expect(given.url).toBe('/upload')
  const stored = await upload(given, tagged)
  const { url } = stored.json()
  expect(url).toMatch(/^\/files\/[0-9a-f]{24}\.jpg$/)
  // The number is the shorter side: 200 / 600 turns 900 x 600 into 300 x 200, and 500 / 600 into
  // 750 x 500. Only the style with both/ cuts to a square.
  const sizes = {
    '': [900, 600],
    '?x-oss-process=style/x200': [300, 200],
    '?x-oss-process=style/x500': [750, 500],
    '!/both/200x200': [200, 200],
    '!p200': [300, 200],
  }
  for (const [style, [width, height]] of Object.entries(sizes)) {
    const { rawPayload } = await server.app.inject(url + style)
    expect(imageSize(rawPayload), style).toMatchObject({ width, height, type: 'jpg' })
    expect(rawPayload.includes('GPS')).toBe(false)
  }
})

test('a used, old or foreign pass and a file that is no picture are refused', async () => {
  const used = await pass()
  expect((await upload(used, photo)).statusCode).toBe(200)
  expect((await upload(used, photo)).statusCode).toBe(403)
  // The token is fresh, but the policy sent with it is not its own.
  expect((await upload({ ...(await pass()), policy: used.policy.slice(1) }, photo)).statusCode).toBe(403)
  const text = await upload(await pass(), Buffer.from('<svg onload="alert(1)"/>'))
  expect([text.statusCode, text.json().msg]).toEqual([415, '只能上传图片文件'])
  expect((await upload(await pass(), photo.subarray(0, 300))).statusCode).toBe(415)
  const old = await pass()
  clock += 6 * 60_000
  expect((await upload(old, photo)).statusCode).toBe(403)
})

test('an upload whose answer was lost gets the same address again, for its own account only', async () => {
  const [li, wang] = [server.angler(10001), server.angler(10002)]
  const urlFor = async (caller: typeof li, uploadId: string) =>
    (await upload(await pass(caller), photo, uploadId)).json().url
  // Each try has its own pass, so only the account and the uploadId can tie them together.
  const [first, atTheSameTime] = await Promise.all([urlFor(li, 'a'), urlFor(li, 'a')])
  expect([atTheSameTime, await urlFor(li, 'a')]).toEqual([first, first])
  expect(new Set([first, await urlFor(li, 'b'), await urlFor(wang, 'a')]).size).toBe(3)
})

test('a photo that nothing names goes: after a day that of a stranger, later that of a user', async () => {
  const li = server.angler(10003)
  const send = async (caller = server.guest) => (await upload(await pass(caller), photo)).json().url
  const [told, stray, inForm, avatar] = [await send(), await send(), await send(li), await send(li)]
  await server.guest.post('/v1/report', { note: '水深有误', picList: `http://localhost${told}` })
  await li.post('/v1/users/modifyInfo', { nickName: '小潮', avatarUrl: avatar })
  const statusesLater = async () => {
    await server.pictures.unused.remove()
    const answers = await Promise.all([told, stray, inForm, avatar].map(url => server.app.inject(url)))
    return answers.map(({ statusCode }) => statusCode)
  }
  clock += 25 * 3600_000
  // The guest's day is over. This run also marks told and avatar as named, which later gives
  // avatar 30 days instead of 400.
  expect(await statusesLater()).toEqual([200, 404, 200, 200])
  // The phone may send its form after a year; a photo that was in use before is needed by nobody.
  await li.post('/v1/users/modifyInfo', { nickName: '小潮', avatarUrl: await send(li) })
  clock += 60_000
  await li.post('/v1/users/modifyInfo', { nickName: '小潮' })
  // About 32 days after saving, avatar is past its 30, inForm, never named, is far from its 400,
  // and the report still names told.
  clock += 31 * dayMs
  expect(await statusesLater()).toEqual([200, 404, 200, 404])
})

test('when somebody moves the database under a running server, all photos stay, and nothing takes its place', async () => {
  const dataFolder = mkdtempSync(join(tmpdir(), 'ostrelle-'))
  const file = databaseFile(dataFolder)
  const moved = await startTestServer({ dataFolder, now: () => clock })
  // Saved without a user, so after 25 hours it is due, and only the refusal keeps it.
  const address = await moved.pictures.save(photo)
  clock += 25 * 3600_000
  renameSync(file, `${file}.safe`)
  await expect(moved.pictures.unused.remove()).rejects.toThrow('no longer where the server opened it')
  expect(existsSync(file)).toBe(false)
  // A copy with the same contents is still another file than the one the server holds open.
  copyFileSync(`${file}.safe`, file)
  await expect(moved.pictures.unused.remove()).rejects.toThrow('no longer where the server opened it')
  expect((await moved.app.inject(address)).statusCode).toBe(200)
  rmSync(file)
  renameSync(`${file}.safe`, file)
  // With the original back in its place the removal works again, and the 404 shows that the photo
  // was due all along.
  await moved.pictures.unused.remove()
  expect((await moved.app.inject(address)).statusCode).toBe(404)
  await moved.close()
  rmSync(dataFolder, { recursive: true })
})

// A form without a boundary can't be read, and fileOf gives an error without a status 400. Plain
// objects inherit constructor, so a lookup by that name must not find a drawing.
test.each([
  ['POST', '/upload', { 'content-type': 'multipart/form-data' }, 400],
  ['POST', '/upload', { 'content-type': 'application/json' }, 406],
  ['GET', '/files/fish-constructor.jpg', {}, 404],
  ['GET', '/files/place-8001x99.jpg', {}, 404],
] as const)('%s %s with %o is answered with %i', async (method, url, headers, status) => {
  expect((await server.app.inject({ method, url, headers, payload: '{}' })).statusCode).toBe(status)
})

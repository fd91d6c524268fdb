/*
 * Runs the two steps of a direct upload against one started server: a signed-in angler asks for an
 * upload address, then the bytes are put there with no sign-in, since the token in the address
 * stands for the account. Both tests share the server, but each asks for its own tokens.
 */
import { createCanvas } from '@napi-rs/canvas'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { startTestServer } from '../server.testing'

let server: Awaited<ReturnType<typeof startTestServer>>
beforeAll(async () => {
  server = await startTestServer()
})
afterAll(() => server.close())

const photo = createCanvas(300, 200).toBuffer('image/jpeg')

const ask = async (uploadId?: string, caller = server.angler(10002)) =>
  (await caller.post('/v1/catch/generateSignedUrl', { path: 'fish-catch', uploadId })).data

const put = (url: string, payload: Buffer | string = photo) =>
  server.app.inject({ method: 'PUT', url, payload, headers: { 'content-type': 'image/jpeg' } })

test('a photo is kept under the address that was told beforehand, which one upload has for good', async () => {
  const first = await ask('a')
  const again = await ask('a')
  expect((await put(first.uploadUrl)).statusCode).toBe(200)
  // The second pass has a token of its own, so it is not a used one; `save` finds the upload
  // already kept and answers with its address.
  expect((await put(again.uploadUrl)).statusCode).toBe(200)
  expect((await server.app.inject(first.imageUrl)).headers['content-type']).toBe('image/jpeg')
  expect(again.imageUrl).toBe(first.imageUrl)
  const others = [await ask(), await ask('b'), await ask('a', server.angler(10003))]
  // Without an upload id the name is random; with one it comes from account and id together, so
  // 'a' of another account differs too.
  expect(new Set([first, ...others].map(({ imageUrl }) => imageUrl)).size).toBe(4)
})

test('a used or foreign pass, an empty file and what is no picture are refused', async () => {
  expect((await server.guest.post('/v1/catch/generateSignedUrl', { path: 'fish-catch' })).code).toBe(401)
  const { uploadUrl } = await ask()
  // This token is still good; only the name in the path is not the one it was given for.
  const otherName = (await ask()).uploadUrl.replace(/\w+\.jpg/, '0123456789abcdef01234567.jpg')
  expect((await put(uploadUrl)).statusCode).toBe(200)
  expect((await put(uploadUrl)).statusCode).toBe(403)
  expect((await put(otherName)).statusCode).toBe(403)
  expect((await put((await ask()).uploadUrl, '')).statusCode).toBe(400)
  expect((await put((await ask()).uploadUrl, '<svg/>')).statusCode).toBe(415)
})

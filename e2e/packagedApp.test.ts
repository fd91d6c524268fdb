/*
 * Runs the app's network modules in a page that believes it is the packaged app, and compares what
 * they send with what a small server receives. The tests call the modules through the page's
 * global `app`, then look at `got`, which holds one request at a time and is overwritten by the
 * next. They share one page and one server, so each has to wait for its own request before it
 * reads `got`.
 */
import http, { type IncomingMessage } from 'node:http'
import { buffer } from 'node:stream/consumers'
import type { Page } from 'playwright-core'
import { afterAll, beforeAll, expect, test } from 'vitest'
import { listen, openPackagedApp } from './packagedApp'

declare const app: typeof import('../src/net/fetchReply') &
  typeof import('../src/net/sendFiles') &
  typeof import('../src/map/pictures') &
  typeof import('../src/common/imageUrl') &
  typeof import('../src/sdks/push')

const square =
  '<svg xmlns="http://www.w3.org/2000/svg" width="9" height="9"><path fill="red" d="M0 0h9v9H0"/></svg>'
/**
 * Some of these values, such as 255, never occur in UTF-8, so a body that was turned into text on
 * its way would no longer match.
 */
const bytes = [255, 216, 0, 1, 128, 13, 10, 9]

/** What the server got last. */
let got: { request: IncomingMessage; body: Buffer }
/**
 * Each request to /late puts its own answer here and stays open until this is called.
 */
let answerLate = () => {}

/** Made for phones, it allows no foreign web pages: only the message line is our own server's. */
const server = http.createServer(async (request, response) => {
  if (request.url?.startsWith('/push?')) {
    const allowed = { 'Access-Control-Allow-Origin': '*', 'Access-Control-Allow-Headers': '*' }
    response.writeHead(200, allowed)
    if (request.method === 'OPTIONS') response.end()
    else response.write('{"title":"第一条"}\n')
    return
  }
  got = { request, body: await buffer(request) }
  const answer = () => response.writeHead(200, { 'Content-Type': 'application/json' }).end('{"code":100}')
  // Refusing the browser's preliminary question makes a request fail that the page sends by itself
  // with such a method or header, instead of through the phone.
  if (request.method === 'OPTIONS') response.writeHead(405).end()
  else if (request.url?.startsWith('/picture'))
    response.writeHead(200, { 'Content-Type': 'image/svg+xml' }).end(square)
  else if (request.url === '/late') answerLate = answer
  else answer()
})

let address: string
let page: Page
let close: () => Promise<void>
beforeAll(async () => {
  address = await listen(server)
  // Set before Vite starts, which takes variables with this prefix from the environment. The
  // server has to listen first, as its port is part of the address.
  process.env.VITE_WEB_HOST = address
  process.env.VITE_API_BASE_URL = 'https://map.example.com/api'
  ;({ page, close } = await openPackagedApp([
    'net/fetchReply',
    'net/sendFiles',
    'map/pictures',
    'common/imageUrl',
    'sdks/push',
  ]))
})
afterAll(async () => {
  await close()
  // The push reply and unanswered questions are still open, and closing alone would leave the
  // server running until they end.
  server.closeAllConnections()
  server.close()
})

test('a photo and a form with a Chinese file name arrive whole', async () => {
  const photo = page.evaluate(
    ({ address, bytes }) => {
      const body = new Blob([new Uint8Array(bytes)])
      return app.sendFiles(`${address}/photo`, { body, headers: { 'Content-Type': 'image/jpeg' } })
    },
    { address, bytes },
  )
  expect(await photo).toEqual({ status: 200, body: { code: 100 } })
  expect([got.request.method, got.request.headers['content-type']]).toEqual(['PUT', 'image/jpeg'])
  expect([...got.body]).toEqual(bytes)

  await page.evaluate(
    ({ address, bytes }) => {
      const body = new FormData()
      body.append('policy', '许可')
      body.append('file', new Blob([new Uint8Array(bytes)], { type: 'image/jpeg' }), '鲈鱼.jpg')
      return app.sendFiles(`${address}/form`, { body })
    },
    { address, bytes },
  )
  const headers = { 'Content-Type': got.request.headers['content-type']! }
  // Reads the form with the boundary from the received header, so a body that was built with
  // another one fails here.
  const form = await new Response(new Uint8Array(got.body), { headers }).formData()
  const file = form.get('file') as File
  // The file name has to travel percent-encoded, because the phone spoils letters beyond Latin-1
  // in the head of a part.
  expect([form.get('policy'), decodeURIComponent(file.name)]).toEqual(['许可', '鲈鱼.jpg'])
  expect([...new Uint8Array(await file.arrayBuffer())]).toEqual(bytes)
})

test('a photo may take minutes, though nothing tells how far it is', async () => {
  const told = page.evaluate(async url => {
    const parts: number[] = []
    const options = { onProgress: (part: number) => parts.push(part) }
    const { status } = await app.sendFiles(url, { body: new Blob([new Uint8Array(1e6)]) }, options)
    return { status, begun: parts[0] }
  }, `${address}/late`)
  await expect.poll(() => got.request.url).toBe('/late')
  // The page's clock is a simulated one, so three minutes pass at once. Any shorter time limit set
  // by a timer in the page would run out here, before the answer is given.
  await page.clock.fastForward('03:00')
  answerLate()
  expect(await told).toEqual({ status: 200, begun: 0 })
})

test('a question ends when nobody waits for its answer, and says so when there is no way to the server', async () => {
  const ask = (url: string, patience: number) =>
    page.evaluate(
      ({ url, patience }) => {
        const leaving = new AbortController()
        setTimeout(() => leaving.abort(), patience)
        const request = { method: 'POST', body: '{}', headers: { 'content-type': 'application/json' } }
        // The error becomes text within the page, so that its name and message can be compared out
        // here.
        return app.fetchReply(url, { ...request, signal: leaving.signal }).catch(String)
      },
      { url, patience },
    )
  expect(await ask(`${address}/late`, 200)).toContain('AbortError')
  // Nothing is expected to listen on port 1, so the connection is refused long before the 60
  // seconds are over.
  expect(await ask('http://localhost:1/', 60_000)).toContain('网络异常')
})

test("the map shows another server's pictures", async () => {
  const colour = await page.evaluate(async url => {
    let draw: (name: string) => Promise<void>
    let drawn: number[] = []
    const engine = {
      setMissingStyleImageResolver: (resolver: typeof draw) => (draw = resolver),
      hasImage: () => false,
      // Plays the map's engine: it keeps the resolver it is given, and of the added picture the
      // first pixel as red, green, blue and opacity.
      addImage: (_: string, { data }: ImageData) => (drawn = [...data.slice(0, 4)]),
    }
    app.providePictures(engine as never, () => url)
    await draw!('pin')
    return drawn
  }, `${address}/picture`)
  expect(colour).toEqual([255, 0, 0, 255])
})

test('a picture that comes by plain http is fetched by the phone, in any of its sizes', async () => {
  const shown = page.evaluate(async url => {
    const image = new Image()
    // The address goes through twice because a second pass must not spoil it. The size is added
    // afterwards, behind the phone's own query, and still has to reach the server.
    image.src = `${app.absoluteImageUrl(app.absoluteImageUrl(url))}?x-oss-process=style/x200`
    await image.decode()
    return image.src
  }, `${address}/picture`)
  expect(await shown).toContain('/_capacitor_http_interceptor_?')
  expect(got.request.url).toBe('/picture?x-oss-process=style/x200')
})

test('a message comes at once, not with those after it', async () => {
  const message = page.evaluate(
    () =>
      new Promise(resolve => {
        // A failure resolves too, so the comparison below shows the error instead of waiting on.
        app.pushService.receive('token', resolve, AbortSignal.timeout(60_000)).catch(resolve)
      }),
  )
  expect(await message).toEqual({ title: '第一条' })
})

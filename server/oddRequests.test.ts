/*
 * Asks one running server absurd things and checks that it answers in its usual form and logs no
 * error. Requests to the API are put together from fixed lists of names and values by a generator
 * with a fixed start; malformed paths and a broken upload follow. The tests share the server and
 * the record of console errors, which nothing here empties, so a fault in one also fails the
 * checks after it.
 */
import { request } from 'node:http'
import { afterAll, expect, test, vi } from 'vitest'
import { apiAddresses, startTestServer } from './server.testing'

const server = await startTestServer()
afterAll(() => server.close())

const faults = vi.spyOn(console, 'error').mockImplementation(() => undefined)

/** The same choices in every run. */
let seed = 7
/**
 * The modulus is prime, so the seed never becomes 0, and the product stays below 2^53, where whole
 * numbers are exact. From 7 the first step gives 337897. Each call moves the shared seed on, so a
 * change to the lists or to the order of calls shifts what later requests contain.
 */
function pick<T>(from: readonly T[]): T {
  seed = (seed * 48_271) % 2_147_483_647
  return from[seed % from.length]!
}

const fields =
  `lat lon minLat maxLat minLon maxLon minLng maxLng zoom limit type geomClass min_area id ids keyword text day
  date stationNo fishId fishingType currentPage waterSpotId spotBusinessId wetMarketId name nickName avatarUrl
  tileUrl content phone code passToken accessToken coordinateType action title waterId catchId commentId optionId pid mode orderBy url fishList fishTime draftId`.split(
    /\s+/,
  )

const sound = [
  '24.45',
  '118.08',
  '0',
  '1',
  '10001',
  '8001',
  '18001',
  '15010',
  '2026-07-01',
  '20260701',
  't',
  '厦门',
]
const odd = [
  ...[
    '',
    ' ',
    '-1',
    '1e400',
    'NaN',
    '9'.repeat(300),
    '99999999999999999999',
    '1,2,,x',
    '2026-13-45',
    '90',
    '-180',
  ],
  ...[
    '__proto__',
    'constructor',
    "'; DROP TABLE users; --",
    '../../etc/passwd',
    '%00',
    '\u0000',
    '\ud800',
    '🐟%_',
  ],
]
const nested: unknown[] = [null, true, [], {}, [[1]], { constructor: 1 }, -0, 1e300, ['a', { b: 2 }]]

/**
 * A name drawn twice keeps its last value, so a request has at most 20 fields.
 */
const someFields = (values: readonly unknown[]) =>
  Object.fromEntries(Array.from({ length: 20 }, () => [pick(fields), pick(values)]))

const addresses = apiAddresses(server)

test('whatever is asked, every address answers with a code and a sentence, and none fails', async () => {
  const li = server.angler(10001)
  for (const { method, path } of addresses) {
    for (let i = 0; i < 30; i++) {
      const asked =
        method === 'GET'
          ? (someFields([...sound, ...odd]) as Record<string, string>)
          : someFields([...sound, ...odd, ...nested])
      const answer = await (method === 'GET' ? li.get(path, asked as never) : li.post(path, asked))
      const told = `${method} ${path} ${JSON.stringify(asked)}`
      // Here data is compared with itself: it may be anything, even absent, but no fourth key may
      // stand beside it.
      expect(answer, told).toEqual({ code: expect.any(Number), msg: expect.any(String), data: answer.data })
      expect(faults.mock.calls, told).toEqual([])
    }
  }
})

test.each([
  ...[
    '/files/',
    '/files/%',
    '/files/..%2f..%2fpackage.json',
    '/files/place-1e9x1.jpg',
    '/files/angler-x.jpg!p200',
  ],
  ...[
    '/tiles/standard/3/9/1.png',
    '/tiles/constructor/3/1/1.png',

    '/tiles/x/../../y',
  ],
  ...[
    '/cloud-map/hours/%00.webp',
    '/..%2f..%2fpackage.json',
    '/%c0%ae',
    '/api',
    '/api/v1/none',
    '/stand-in/none',
  ],
])('%s is not found or refused', async url => {
  const { statusCode, body } = await server.app.inject({ url })
  // A refusal may come with status 200 and its code in the body; other statuses count as they are.
  const refused = statusCode === 200 ? JSON.parse(body).code : statusCode
  expect([400, 403, 404, 500]).toContain(refused)
  expect(faults.mock.calls).toEqual([])
})

test('the log says nothing of a phone that hangs up while it sends a photo', async () => {
  const address = await server.app.listen({ port: 0, host: '127.0.0.1' })
  const li = server.angler(10002)
  const { uploadUrl } = (await li.post('/v1/catch/generateSignedUrl', { path: 'fish-catch' })).data
  const headers = { 'content-type': 'image/jpeg', 'content-length': 500_000 }
  // Breaking off raises an error on this side too, which without a listener would be uncaught.
  const photo = request(address + uploadUrl, { method: 'PUT', headers }).on('error', () => {})
  // Listens before anything is sent. Only 15 of the promised 500000 bytes come, so the upload is
  // still incomplete when the line breaks.
  const closed = new Promise(done =>
    server.app.server.once('request', (_, answer) => {
      answer.on('close', done)
      photo.destroy()
    }),
  )
  photo.write('the first bytes')
  await closed
  // Gives handlers of the close a turn to log before the check.
  await new Promise(setImmediate)
  expect(faults.mock.calls).toEqual([])
})

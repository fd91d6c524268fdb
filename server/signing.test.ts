/*
 * Signs requests by hand with the shared functions and sends them to a server in memory, to see
 * which ones `Signing.accepts` lets through. The tests share one server, one key and one clock,
 * which the second test moves forward for those after it. Code 100 means taken, 303 refused.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { openSignKey } from '../src/shared/sealedKey'
import { type Fields, makeNonce, requestSignature } from '../src/shared/signature'
import { startTestServer } from './server.testing'

/**
 * 32 characters, as the key route refuses an id whose length does not suit AES.
 */
const clientId = 'tkvrel0123456789abcdef0123456789'
let clock = Date.parse('2026-06-01T08:00:00+08:00')
let server: Awaited<ReturnType<typeof startTestServer>>
let key: string

beforeAll(async () => {
  server = await startTestServer({ now: () => clock })
  server.api.post('/v1/echo', ({ params }) => params.all)
  server.api.get('/v1/echo', ({ params }) => params.all)
  const delivered = await server.app.inject({
    url: '/api/v1/security/signKey',
    headers: { 'x-cid': clientId },
  })
  // This key is good for v1 paths only, since the version goes into it; the echo routes are v1 as
  // well.
  key = openSignKey(delivered.json().data, clientId)
})
afterAll(() => server.close())

/**
 * `query`, `type` and `payload` travel; `fields` and `body` are what gets signed, so they state
 * how the server has to read the former.
 */
interface Sent {
  method: 'GET' | 'POST'
  query?: string
  type?: string
  payload?: string
  fields?: Fields
  body?: string
}

const requests: Record<string, Sent> = {
  'empty query': { method: 'GET' },
  'list values, spaces and marks': {
    method: 'GET',
    query: "b=2&b=1&a=x+y&m=(it's~*!)%2B",
    fields: { b: [1, 2], a: 'x y', m: "(it's~*!)+" },
  },
  'a form with a field that the query has, too': {
    method: 'POST',
    query: 'a=1',
    type: 'application/x-www-form-urlencoded',
    payload: 'a=2&%E6%BD%AE=%E6%B1%90',
    fields: { a: ['2', '1'], 潮: '汐' },
  },
  JSON: {
    method: 'POST',
    type: 'application/json',
    payload: '{"a": [1, {"b": null}]}',
    body: '{"a": [1, {"b": null}]}',
  },
}

function headersFor(
  { method, type, fields = {}, body = '' }: Sent,
  seconds = Math.floor(clock / 1000),
  signKey = key,
) {
  const signed = {
    method,
    path: '/api/v1/echo',
    fields,
    body,
    timestamp: String(seconds),
    nonce: makeNonce(clock),
  }
  return {
    'x-cid': clientId,
    'x-timestamp': signed.timestamp,
    'x-nonce': signed.nonce,
    'x-sign': requestSignature(signed, signKey),
    ...(type && { 'content-type': type }),
  }
}

async function send({ method, query = '', payload }: Sent, headers: Record<string, string>): Promise<number> {
  const answer = await server.app.inject({ method, url: `/api/v1/echo?${query}`, payload, headers })
  return answer.json().code
}

test.each(Object.entries(requests))(
  '%s: taken once, and refused with one character changed',
  async (_, request) => {
    const headers = headersFor(request)
    // Only the first "a" changes, which is the name of a field in the form and in the JSON alike.
    const altered = request.payload
      ? { ...request, payload: request.payload.replace('a', 'c') }
      : { ...request, query: `${request.query ?? ''}&x=1` }
    // The altered request goes first: a nonce is noted only after its signature has matched, so
    // the true request can still use it. The third call fails by the used nonce alone.
    expect(await send(altered, headers)).toBe(303)
    expect(await send(request, headers)).toBe(100)
    expect(await send(request, headers)).toBe(303)
  },
)

test('a phone clock may be hours off, not days, and a nonce stays used meanwhile', async () => {
  const request = requests.JSON!
  const headers = headersFor(request, Math.floor(clock / 1000) + 20 * 3600)
  expect(await send(request, headers)).toBe(100)
  // Sent 20 hours ahead, the request is now 23 hours old and still within the day allowed. Only
  // the nonce can refuse it, which is kept for 48 hours.
  clock += 43 * 3600 * 1000
  expect(await send(request, headers)).toBe(303)
  expect(await send(request, headersFor(request, Math.floor(clock / 1000) - 25 * 3600))).toBe(303)
})

test('strangers who ask for keys leave nothing in the database', async () => {
  // SQLite counts every row changed on this connection, so even a row that was written and deleted
  // again would show.
  const written = () => server.database.get('SELECT total_changes() AS rows')
  const before = written()
  const ask = (cid: string) =>
    server.app.inject({ url: '/api/v2/security/signKey', headers: { 'x-cid': cid } })
  const keys = await Promise.all(['a', 'b', 'a'].map(async letter => (await ask(letter.repeat(32))).json()))
  expect(keys.map(({ code }) => code)).toEqual([100, 100, 100])
  expect(written()).toEqual(before)
})

test('nobody gets in with the key of another client, or with none', async () => {
  const headers = headersFor(requests.JSON!)
  // The server works out the key from the id in the header, so another id leads to another
  // signature.
  expect(await send(requests.JSON!, { ...headers, 'x-cid': clientId.replace('0', 'f') })).toBe(303)
  // A missing timestamp reads as 0, decades off, and is refused before any key is worked out.
  expect(await send({ method: 'GET' }, {})).toBe(303)
})

/*
 * Checks with injected requests which address the server gives as its own, whose forwarded headers
 * count for that, and that answers carry no-store.
 */
import { afterAll, expect, test } from 'vitest'
import { serverAddress } from './answers'
import { startTestServer } from './server.testing'

const { app, close } = await startTestServer({ sampleWorld: false })
afterAll(close)
app.get('/address', request => serverAddress(request))

const proxied = { 'x-forwarded-proto': 'https', 'x-forwarded-host': 'map.example' }
/**
 * Only the referer knows the outer name here; its origin drops "/main". Marked cross-site, it is
 * ignored, and protocol and host decide.
 */
const page = { host: '127.0.0.1:8080', referer: 'https://map.example/main', 'sec-fetch-site': 'same-origin' }

test.each([
  ['without a proxy', {}, 'http://localhost:80'],
  ['through a proxy that tells how it was reached', proxied, 'https://map.example'],
  ['through one that tells nothing, from our own page', page, 'https://map.example'],
  ['from a page elsewhere', { ...page, 'sec-fetch-site': 'cross-site' }, 'http://127.0.0.1:8080'],
])('the server gives out its address as the caller knows it: %s', async (_, headers, address) => {
  expect((await app.inject({ url: '/address', headers })).body).toBe(address)
})

test('no cache on the way keeps an answer, as it doesn’t see whose it is', async () => {
  // One path is unknown and one lies outside "/api": the header is set in onSend, which failures
  // pass through too.
  for (const url of ['/api/v1/security/signKey', '/api/v2/users/center', '/api/none', '/stand-in/captcha'])
    expect((await app.inject(url)).headers['cache-control'], url).toBe('no-store')
})

test('a stranger is not taken for a proxy', async () => {
  // inject calls from the loopback address by default, so only here do the forwarded headers come
  // from elsewhere.
  const answer = await app.inject({ url: '/address', headers: proxied, remoteAddress: '203.0.113.7' })
  expect(answer.body).toBe('http://localhost:80')
})

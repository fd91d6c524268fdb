/*
 * Asks a Fastify app whom it takes a caller for when `isNearProxy` decides whether
 * `x-forwarded-for` is believed.
 */
import Fastify from 'fastify'
import { expect, test } from 'vitest'
import { isNearProxy } from './isNearProxy'

const app = Fastify({ trustProxy: isNearProxy })
app.get('/', ({ ip }) => ip)

test.each([
  ['a visitor of the proxy', '127.0.0.1', '203.0.113.7', '203.0.113.7'],
  [
    'one in the proxy’s own network, who says that he is another',
    '::ffff:127.0.0.1',
    '1.2.3.4, 192.168.1.9',
    '192.168.1.9',
  ],
  ['a stranger without a proxy, who says the same', '203.0.113.8', '1.2.3.4', '203.0.113.8'],
])('%s counts as himself', async (_, remoteAddress, told, ip) => {
  // Only the socket's own address is asked about with step 0, so behind a near proxy the last
  // address told counts, even one from the same network.
  expect((await app.inject({ url: '/', remoteAddress, headers: { 'x-forwarded-for': told } })).body).toBe(ip)
})

test('nobody is taken for a proxy who has hung up before he is asked for', () => {
  expect(isNearProxy(undefined, 0)).toBe(false)
})

/*
 * Sends the app's own request functions to a real server and watches the traffic from outside. The
 * stubbed `fetch` notes each path in `calls`, waits for `network`, and passes the request on, so a
 * test can count requests or hold one back. The tests share this state and depend on their order:
 * `tellsTime` stays true once set, and the call count of `loginPage` is never reset.
 */
import { afterAll, beforeEach, expect, test, vi } from 'vitest'
import { apiGet, apiRequest } from '../src/net/api'
import { onSessionExpired } from '../src/net/expiredLogin'
import { preferences } from '../src/store/preferences'
import { handRecordsTo, hasSignedOut } from '../src/store/recordOwner'
import { session } from '../src/store/session'
import { startAppOnServer } from './appOnServer.testing'

const server = await startAppOnServer()
afterAll(() => server.close())

const calls: string[] = []
/**
 * Kept before the stub takes its place, or the stub would call itself without end.
 */
const send = globalThis.fetch
let network = Promise.resolve()
/** A browser hides the time of an answer from another origin, unless the server allows it. */
let tellsTime = false
// The path is noted before the wait, so a test can see that a request has left while its answer is
// still held back.
vi.stubGlobal('fetch', async (url: string, request?: RequestInit) => {
  calls.push(new URL(url).pathname)
  await network
  const answer = await send(url, request)
  // A new Response made of body and status alone has lost the headers of the answer, its Date
  // among them.
  return tellsTime ? answer : new Response(answer.body, { status: answer.status })
})
const loginPage = vi.fn()
onSessionExpired(loginPage)

// The calls are emptied last, so that nothing `newPhone` may send is counted in a test.
beforeEach(async () => {
  await server.newPhone()
  calls.length = 0
})

/**
 * Unescaped, the & and = would split the parameter, and encoders differ over the space, quote,
 * brackets, ~ and *. Code 100 thus also shows that both sides read the same text.
 */
const ask = (options = {}) =>
  apiRequest('/v1/users/appLog', { action: 'a&b=1', title: "潮 汐(it's)~*" }, options)

test('nothing leaves the phone before the agreement', async () => {
  await preferences.privacyAgreed.remove()
  await expect(ask()).rejects.toThrow('请求取消')
  expect(calls).toEqual([])
})

test('calls at once share one signing key, and a refused key is replaced', async () => {
  const many = await Promise.all(Array.from({ length: 10 }, () => ask()))
  expect(many.every(({ code }) => code === 100)).toBe(true)
  expect(calls.filter(path => path.includes('signKey'))).toHaveLength(1)

  // The key that the phone holds is now stale, hence the three calls expected below: refused, new
  // key, sent again.
  server.database.run("UPDATE signing_secret SET secret = 'another one'")
  calls.length = 0
  expect(
    (await apiRequest('/v1/users/appLog', { action: ['x', null], title: '清单' }, { json: true })).code,
  ).toBe(100)
  expect(calls).toEqual(['/api/v1/users/appLog', '/api/v1/security/signKey', '/api/v1/users/appLog'])
})

test('a phone clock in another year is said to be wrong, or the server’s taken in its place', async () => {
  const wrongClock = vi.spyOn(Date, 'now').mockReturnValue(0)
  await expect(ask()).resolves.toMatchObject({ code: 303, msg: '手机时间可能不准，请在系统设置中校准后重试' })
  expect(calls.filter(path => path.includes('appLog'))).toHaveLength(2)
  tellsTime = true
  await expect(ask()).resolves.toMatchObject({ code: 100 })
  wrongClock.mockRestore()
})

test('a login that was ended on the server ends here once, and only that one', async () => {
  await server.signIn(10002)
  server.database.run('DELETE FROM sessions')
  await expect(ask({ skipAuthCheck: true })).resolves.toMatchObject({ code: 403 })
  expect(session.signedIn).toBe(true)
  // Only one of the three has to fail, but the login page may open just once for all of them.
  const burst = await Promise.allSettled([ask(), ask(), ask()])
  expect(burst.map(({ status }) => status)).toContain('rejected')
  expect([session.signedIn, loginPage.mock.calls.length]).toEqual([false, 1])

  await session.saveLoginResult({ token: 'old', id: 10002 })
  let arrive = () => {}
  network = new Promise(done => {
    arrive = done
  })
  calls.length = 0
  const late = ask()
  // The request must be under way with the old token before the next user signs in; its late
  // refusal must not end his session.
  await vi.waitFor(() => expect(calls).toHaveLength(1))
  await server.signIn(10003)
  arrive()
  await expect(late).rejects.toThrow('登录状态已失效，请重新登录')
  expect([session.userId, loginPage.mock.calls.length]).toEqual(['10003', 1])
})

test('a phone puts all away when the operator has signed it out, and only then', async () => {
  for (const isStolen of [false, true]) {
    await server.signIn(10002)
    handRecordsTo('10002')
    if (isStolen) server.users.signOut(10002)
    else server.database.run('DELETE FROM sessions')
    await expect(ask()).rejects.toThrow()
    expect([session.signedIn, hasSignedOut()]).toEqual([false, isStolen])
  }
})

test('what a login was refused for is asked again once the user is back, but not in the name of another', async () => {
  const profile = () => apiGet('/v2/users/center')
  const endLogin = async () => {
    await server.signIn(10002)
    server.database.run('DELETE FROM sessions')
  }
  await endLogin()
  onSessionExpired(() => server.signIn(10002))
  await expect(Promise.all([profile(), profile()])).resolves.toMatchObject([{ code: 100 }, { code: 100 }])
  // Nobody comes back, or somebody else does: either way the first user's call is given up.
  for (const come of [async () => {}, () => server.signIn(10003)]) {
    await endLogin()
    onSessionExpired(come)
    await expect(profile()).rejects.toThrow('登录状态已失效，请重新登录')
  }
})

test('with the server stopped or the page closed, the failure has a text or no consequence', async () => {
  const page = new AbortController()
  page.abort()
  await expect(apiGet('/v1/x', {}, { signal: page.signal })).rejects.toThrow('请求取消')
  await preferences.apiBaseUrl.set('http://127.0.0.1:1/api')
  await expect(ask()).rejects.toThrow('网络异常，请稍后重试')
})

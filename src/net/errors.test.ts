/*
 * Feeds hand-made replies to `checkApiResponse` and checks whether it returns the envelope or
 * which failure it throws. What decides is the HTTP status, the code in the body, `skipAuthCheck`
 * and whether the body is a document.
 */
import { expect, test } from 'vitest'
import { checkApiResponse, LoginExpiredException, mayPass } from './errors'

test.each([
  [502, '<html><h1>502 Bad Gateway</h1></html>', '服务器开小差了，请稍后重试'],
  [404, '', '请求资源不存在'],
  [500, { message: '服务器维护中' }, '服务器维护中'],
  [403, { msg: 'Forbidden' }, '登录状态已失效，请重新登录'],
])('status %i with the body %j', (status, body, message) => {
  expect(() => checkApiResponse({ status, body, skipAuthCheck: true })).toThrow(message)
})

test('a success is handed on whatever its code, unless the login has ended', () => {
  const answered = (body: unknown, skipAuthCheck = false) =>
    checkApiResponse({ status: 200, body, skipAuthCheck })
  expect(answered({ code: '100', data: [1], total: 3 })).toMatchObject({ code: 100, total: 3 })
  expect(answered({ code: 403, msg: '已下线' }, true)).toMatchObject({ code: 403, msg: '已下线' })
  expect(() => answered({ code: 403 })).toThrow('登录状态已失效，请重新登录')
})

// `expectServer` runs before the login check, so even a 403 with a document counts as no
// connection, which `mayPass` accepts. The 502 document above is not caught there, as its status
// is neither below 400 nor listed.
test.each([200, 302, 403, 511])(
  'a document with status %i is from a network that wants a login of its own, and may pass',
  status => {
    const failure = thrown(() =>
      checkApiResponse({ status, body: '<!doctype html><title>Harbour Wi-Fi</title>', skipAuthCheck: false }),
    )
    expect(failure).not.toBeInstanceOf(LoginExpiredException)
    expect([String(failure), mayPass(failure)]).toEqual([
      expect.stringContaining('当前网络可能需要先登录'),
      true,
    ])
  },
)

function thrown(run: () => unknown): unknown {
  try {
    return run()
  } catch (error) {
    return error
  }
}

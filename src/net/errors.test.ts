import { expect, test, vi } from 'vitest'
import { checkApiResponse } from './errors'

vi.mock('../store/session', () => ({ session: { token: '' } }))

test.each([
  [502, '<html><h1>502 Bad Gateway</h1></html>', '服务器开小差了，请稍后重试'],
  [404, '', '请求资源不存在'],
  [500, { message: '服务器维护中' }, '服务器维护中'],
  [403, { msg: 'Forbidden' }, '登录状态已失效，请重新登录'],
])('status %i with the body %j', async (status, body, message) => {
  await expect(checkApiResponse({ status, body, token: '', skipAuthCheck: true })).rejects.toThrow(message)
})

test('a success is handed on whatever its code, unless the login has ended', async () => {
  const answered = (body: unknown, skipAuthCheck = false) =>
    checkApiResponse({ status: 200, body, token: '', skipAuthCheck })
  await expect(answered({ code: '100', data: [1], total: 3 })).resolves.toMatchObject({ code: 100, total: 3 })
  await expect(answered({ code: 403, msg: '已下线' }, true)).resolves.toMatchObject({
    code: 403,
    msg: '已下线',
  })
  await expect(answered({ code: 403 })).rejects.toThrow('登录状态已失效，请重新登录')
  await expect(answered('<!doctype html>')).resolves.toEqual({ code: -1, msg: undefined })
})

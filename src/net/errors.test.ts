import { expect, test } from 'vitest'
import { checkApiResponse } from './errors'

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
  expect(answered('<!doctype html>')).toEqual({ code: -1, msg: undefined })
})

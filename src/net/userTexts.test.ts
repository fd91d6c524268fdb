/*
 * Pins down, as tables of input and shown text, how raw errors become sentences for users. The
 * three functions are tested apart because the same text can end differently: `Internal error`
 * becomes the server's trouble in a toast, but the page's own fallback in `requestErrorMessage`.
 */
import { describe, expect, test } from 'vitest'
import { friendlyErrorText, requestErrorMessage, statusErrorMessage } from './userTexts'

/**
 * Spelled out instead of imported, so that a changed wording in `userTexts.ts` shows up here.
 */
const requestFailed = '请求失败，请稍后重试'
const loginLost = '登录状态已失效，请重新登录'

describe('what a toast shows for', () => {
  test.each([
    ['  ', '操作失败，请稍后重试'],
    ['验证码错误', '验证码错误'],
    ['FormatException: 读取失败', requestFailed],
    ['保存失败：{"code":500}', '保存失败，请稍后重试'],
    ['登录失效，请重新登录: {"code":403}', '登录失效，请重新登录'],
    ['Error: {"code":500}', requestFailed],
    ['SocketException: connection timed out', '网络超时，请稍后重试'],
    ['Internal error', '服务器开小差了，请稍后重试'],
    ['status code of 502', '服务器开小差了，请稍后重试'],
    ['https://a.b/c returned 401', loginLost],
  ])('%j', (text, shown) => {
    expect(friendlyErrorText(text)).toBe(shown)
  })
})

// Chinese alone is not enough: `Exception: 附近没有水域` is dropped for its first word. A blank fallback
// gives way to the general text.
describe('the failure text of a page for', () => {
  test.each([
    [new Error('附近没有水域'), '加载失败', '附近没有水域'],
    [new Error('Exception: 附近没有水域'), '加载失败', '加载失败'],
    [new TypeError('x is undefined'), '加载失败', '加载失败'],
    [{ code: 1 }, ' ', requestFailed],
    ['{"msg": "x"}', '加载失败', '加载失败'],
    ['Internal error', '加载失败', '加载失败'],
    ['签名密钥解码失败: 密文长度不足', '加载失败', '加载失败'],
    ['个性签名太长', '加载失败', '个性签名太长'],
    [undefined, '加载失败', '加载失败'],
  ])('%s', (error, fallback, shown) => {
    expect(requestErrorMessage(error, fallback)).toBe(shown)
  })
})

// Words with Chinese in them beat the status; `Forbidden` has none, so 403 decides.
describe('a status and the server’s own words', () => {
  test.each([
    ['账号已在别处登录', 403, '账号已在别处登录'],
    ['Forbidden', 403, loginLost],
    ['', 401, loginLost],
    ['Not Found', 404, '请求资源不存在'],
    ['Internal error', 500, '服务器开小差了，请稍后重试'],
    ['', 404, '请求资源不存在'],
    ['', 408, '请求超时，请稍后重试'],
    ['', 429, '请求过于频繁，请稍后再试'],
    ['', 503, '服务器开小差了，请稍后重试'],
    ['', 418, requestFailed],
  ])('%j with %i', (detail, status, shown) => {
    expect(statusErrorMessage(requestFailed, detail, status)).toBe(shown)
  })
})

/*
 * Checks how the carrier's loosely shaped answers are turned into a validity, a token and an
 * offer. The readers are called directly with sample records, so no carrier kit takes part.
 */
import { expect, test } from 'vitest'
import { readCarrierToken, readOffer, readPreLogin } from './OneTap'

// The code may be a number or digits in a string, and the number may lie in a record or in JSON
// text. Plain text under an accepted code stays valid but gives no number, and broken JSON must
// not throw.
test.each([
  [{ code: 30000, msg: { number: '138****0002' } }, true, '138****0002'],
  [{ code: '1022', msg: '{"number":"138****0002"}' }, true, '138****0002'],
  [{ code: 200, msg: '预取成功' }, true, undefined],
  [{ code: 30001, msg: '{"number":' }, false, undefined],
  [{}, false, undefined],
])('pre-login %j', (answer, valid, maskedNumber) => {
  expect(readPreLogin(answer)).toEqual({ valid, maskedNumber })
})

// The token may stand at the top, under `accessToken` or in the data within `msg`.
test.each([
  [
    { code: 30000, token: 't', gyuid: 'g' },
    { token: 't', openid: 'g' },
  ],
  [
    { code: 1011, token: '', accessToken: 't', gyuid: '' },
    { token: 't', openid: undefined },
  ],
  [
    { code: 1011, msg: '{"data":{"token":"t"}}' },
    { token: 't', openid: undefined },
  ],
  [
    { code: 30000, msg: { data: { token: 't' } } },
    { token: 't', openid: undefined },
  ],
])('the token of %j', (answer, token) => {
  expect(readCarrierToken(answer)).toEqual(token)
})

// A token under a refused code such as 30005 is ignored and the carrier's text becomes the error;
// a `msg` that is a record cannot serve as one.
test.each([
  [{ code: 30005, token: 't', msg: '用户取消登录' }, '用户取消登录'],
  [{ code: 30000, msg: { data: {} } }, '一键登录失败'],
  [{}, '一键登录失败'],
])('no token in %j', (answer, message) => {
  expect(() => readCarrierToken(answer)).toThrow(message)
})

// Operator codes have to match exactly: 'CM2' falls to the general name, while a missing code
// counts as 'CT'.
test('the offer names the carrier, and its terms only when they can be opened', () => {
  expect(readOffer({}, undefined)).toEqual({
    operator: '中国电信',
    maskedNumber: '本机号码',
    slogan: '运营商提供认证服务',
    terms: undefined,
  })
  expect(readOffer({ operator: 'CM2', term: '条款', link: 'https://a' })).toMatchObject({
    operator: '运营商',
    terms: { title: '条款', address: 'https://a' },
  })
  expect(readOffer({ privacyName: '条款' }).terms).toBeUndefined()
})

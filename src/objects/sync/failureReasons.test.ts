/*
 * Checks how failure reasons become words for the user: single codes and messages, thrown errors,
 * and the summary of a whole run.
 */
import { expect, test } from 'vitest'
import { reasonOf, reasonsText, reasonText } from './failureReasons'

test.each([
  ['SocketException: no route', '网络连接异常'],
  ['Connection closed', '网络连接异常'],
  ['Timed out', '网络请求超时'],
  ['status 401', '登录态失效'],
  ['sync_failed', '同步失败'],
  ['云端已有更新的版本', '云端已有更新的版本'],
])('%s reads as %s', (reason, shown) => {
  expect(reasonText(reason)).toBe(shown)
})

test('a full phone is named, though its failure has no words', () => {
  expect([new DOMException('', 'QuotaExceededError'), new Error('')].map(reasonOf)).toEqual([
    '手机空间不足',
    '未知错误',
  ])
})

// Blank reasons count as `sync_failed`, which leads with 3. `invalid_op` and `x` tie at 2 and go
// by alphabet, so `x` falls to the others, with `y`.
test('the two commonest reasons are named and the others counted', () => {
  const times = (count: number, reason: string) => Array<string>(count).fill(reason)
  expect(reasonsText([])).toBe('')
  expect(reasonsText([...times(2, 'x'), ...times(2, 'invalid_op'), ...times(3, ' '), 'y'])).toBe(
    '同步失败 x3；存在无效操作 x2；另有2种原因',
  )
})

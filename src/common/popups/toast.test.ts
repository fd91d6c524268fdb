/*
 * Checks on the shared popups how the order of keys hides a toast.
 */
import { expect, test } from 'vitest'
import { popups, showToast } from './toast'

test('what was said before a question waits until that is answered, and what is said of the answer does not', () => {
  showToast('验证码已发送')
  const endWait = popups.letToastWait()
  expect([popups.shownToast, popups.toast?.text]).toEqual([undefined, '验证码已发送'])
  endWait()
  expect(popups.shownToast?.text).toBe('验证码已发送')
  // This wait takes key 3, so the toast after it, key 4, shows at once.
  popups.letToastWait()
  showToast('请输入名称')
  expect(popups.shownToast?.text).toBe('请输入名称')
})

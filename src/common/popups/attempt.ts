import { isPhoneFull } from '../../store/database'
import { showToast } from './toast'

export const phoneIsFull = '手机空间不足，未能保存'

/** Changes what the phone keeps, and tells the user `done`, or that it could not be kept. Gives whether it was. */
export async function attempt(
  change: () => Promise<unknown>,
  done: string,
  failed = '保存失败，请稍后重试',
): Promise<boolean> {
  try {
    await change()
  } catch (error) {
    showToast(isPhoneFull(error) ? phoneIsFull : failed)
    return false
  }
  showToast(done)
  return true
}

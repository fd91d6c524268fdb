import { isPhoneFull } from '../../platform/isPhoneFull'
import { showToast } from './toast'

const notSaved = '保存失败，请稍后重试'

/** Why the phone has not kept a change. */
export const unsavedText = (error: unknown, otherwise = notSaved) =>
  isPhoneFull(error) ? '手机空间不足，未能保存' : otherwise

export const tellUnsaved = (error: unknown) => showToast(unsavedText(error))

/** Changes what the phone keeps, and tells the user `done`, or that it could not be kept. Gives whether it was. */
export async function attempt(
  change: () => Promise<unknown>,
  done: string,
  failed = notSaved,
): Promise<boolean> {
  try {
    await change()
  } catch (error) {
    showToast(unsavedText(error, failed))
    return false
  }
  showToast(done)
  return true
}

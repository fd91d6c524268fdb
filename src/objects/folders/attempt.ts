import { showToast } from '../../common/popups/toast'

/** Changes what the phone keeps. What it can't keep stays as it was, and the user reads so. */
export async function attempt<T>(change: () => Promise<T>): Promise<T | undefined> {
  try {
    return await change()
  } catch {
    showToast('保存失败，请稍后重试')
    return undefined
  }
}

import { errorText } from '../common/loading/LoadState'
import { showToast } from '../common/popups/toast'
import { logError } from '../platform/log'
import { shareFile } from '../platform/shareFile'
import { wechat } from '../sdks/wechat'
import { imageFileName } from './imageFileName'
import { savePicture } from './photoLibrary'

const fileOf = async (image: Blob, name: string) =>
  new File([image], await imageFileName(name, image), { type: image.type })

/** Tells the user how it went; gives whether the picture was saved. Where only he knows, nothing is claimed. */
export async function saveImageBytesToAlbum(image: Blob, name: string): Promise<boolean> {
  try {
    const isKept = (await savePicture(await fileOf(image, name))) === 'kept'
    if (isKept) showToast('图片已保存到相册')
    return isKept
  } catch (error) {
    logError('保存图片时发生错误', error)
    showToast(`保存失败: ${errorText(error)}`)
    return false
  }
}

/**
 * Into a chat; gives whether WeChat has taken the picture, not whether the user sent it there. In a browser WeChat stands
 * in the system's sheet.
 */
export async function shareImageToWeChat(image: Blob): Promise<boolean> {
  try {
    if (await wechat.installed()) {
      await wechat.shareImage(image)
      return true
    }
    const answer = await shareFile(await fileOf(image, `${Date.now()}`))
    if (answer === 'impossible') showToast('未安装微信')
    return answer === 'shared'
  } catch (error) {
    logError('分享图片失败', error)
    showToast(`分享失败: ${errorText(error)}`)
    return false
  }
}

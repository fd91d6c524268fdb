import { errorText } from '../common/loading/LoadState'
import { showLoadingOverlay, showToast } from '../common/popups/toast'
import { logError } from '../platform/log'
import { wechat } from '../sdks/wechat'
import { imageFileName } from './imageFileName'
import { savePicture } from './photoLibrary'

/** Tells the user how it went; gives whether the picture was saved. */
export async function saveImageBytesToAlbum(image: Blob, name: string): Promise<boolean> {
  const closeOverlay = showLoadingOverlay()
  try {
    await savePicture(new File([image], await imageFileName(name, image), { type: image.type }))
    showToast('图片已保存到相册')
    return true
  } catch (error) {
    logError('保存图片时发生错误', error)
    showToast(`保存失败: ${errorText(error)}`)
    return false
  } finally {
    closeOverlay()
  }
}

/** Into a chat; gives whether WeChat has taken the picture, not whether the user sent it there. */
export async function shareImageToWeChat(image: Blob): Promise<boolean> {
  try {
    if (!(await wechat.installed())) {
      showToast('未安装微信')
      return false
    }
    await wechat.shareImage(image)
    return true
  } catch (error) {
    logError('分享图片失败', error)
    showToast(`分享失败: ${errorText(error)}`)
    return false
  }
}

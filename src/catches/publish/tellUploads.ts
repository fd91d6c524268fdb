import { compareStructural, reaction } from 'mobx'
import { showToast } from '../../common/popups/toast'
import { photosOf } from '../../media/uploads/waitingPhotos'

/** Says what has become of a draft's photos as soon as none is on its way any more. Gives what ends it. */
export const tellUploads = (draftId: string, isSilent: () => boolean) =>
  reaction(
    () => uploadsOf(draftId),
    ({ count, refused, waiting }, before) => {
      const hasEnded = before.waiting > 0 && waiting === 0 && count >= before.count
      if (hasEnded && !isSilent()) showToast(refused > 0 ? `${refused}张图片上传失败` : '上传成功')
    },
    { equals: compareStructural },
  )

function uploadsOf(draftId: string) {
  const photos = photosOf('catch', draftId)
  return {
    count: photos.length,
    refused: photos.filter(({ refusal }) => refusal !== undefined).length,
    waiting: photos.filter(({ address, refusal }) => !address && refusal === undefined).length,
  }
}

import { waitingPhotoOf } from '../../media/picture'
import { type PhotoWay, uploadPhotos } from '../../media/uploads/uploadPhotos'
import { ApiException } from '../../net/errors'
import { uploadCatchPhoto } from '../catchPhotos'
import { isPhotoUsed } from './cardApi'
import { catchDrafts, rewriteDraft } from './catchDrafts'

/** Only the photo that shall be recognised tells when the fish was caught. */
const toStorage: PhotoWay = async (file, { id, recordId }, options) => {
  const draft = catchDrafts.get(recordId)
  const { card } = draft ?? {}
  // Once the server has had a card, it may know the photo from there. Without an answer it goes all the same.
  const isNew = draft && card && !card.fishPic
  if (isNew && (await isPhotoUsed(card.hash, options.signal).catch(() => false))) {
    const why = '该图片已上传过'
    // Its catch is there, so nothing is left to do with the card.
    await rewriteDraft(recordId, present => ({ ...present, end: 'withdrawn', why }))
    throw new ApiException(why, alreadyThere)
  }
  const isRecognised = !draft?.fish && waitingPhotoOf(draft?.photos[0] ?? '') === id
  const { fishTime } = (isRecognised && draft) || {}
  return uploadCatchPhoto(
    file,
    {
      uploadId: id,
      fishTime: card ? fishTime && Math.round(fishTime / 1000) : fishTime,
    },
    options,
  )
}

/** Which the upload takes for good. */
const alreadyThere = 422

/** They go up while the rest is still being filled in. */
export const uploadDraftPhotos = (signal: AbortSignal) => uploadPhotos('catch', signal, toStorage)

import { waitingPhotoOf } from '../../media/picture'
import { type PhotoWay, uploadPhotos } from '../../media/uploads/uploadPhotos'
import { uploadCatchPhoto } from '../catchPhotos'
import { catchDrafts } from './catchDrafts'

/** Only the photo that shall be recognised tells where and when the fish was caught. */
const toStorage: PhotoWay = (file, { id, recordId }, options) => {
  const draft = catchDrafts.get(recordId)
  const isRecognised = !draft?.fish && waitingPhotoOf(draft?.photos[0] ?? '') === id
  const { place, fishTime } = (isRecognised && draft) || {}
  const position = place?.showLocation ? place.position : undefined
  return uploadCatchPhoto(file, { uploadId: id, position, fishTime }, options)
}

/** They go up while the rest is still being filled in. */
export const uploadDraftPhotos = (signal: AbortSignal) => uploadPhotos('catch', signal, toStorage)

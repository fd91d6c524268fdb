import { type PhotoWay, uploadPhotos } from '../../media/uploads/uploadPhotos'
import { uploadCatchPhoto } from '../catchPhotos'
import { catchDrafts } from './catchDrafts'

const toStorage: PhotoWay = (file, { id, recordId }, options) => {
  const { place, fishTime } = catchDrafts.get(recordId) ?? {}
  return uploadCatchPhoto(file, { uploadId: id, position: place?.position, fishTime }, options)
}

/** They go up while the rest is still being filled in. */
export const uploadDraftPhotos = (signal: AbortSignal) => uploadPhotos('catch', signal, toStorage)

import { referenceTo } from '../../media/picture'
import { type PhotoKind, uploadPhotos } from '../../media/uploads/uploadPhotos'
import { uploadCatchPhoto } from '../catchPhotos'
import { catchDrafts, draftPhotos } from './catchDrafts'

const kind: PhotoKind = {
  /** Only the reference becomes an address: whatever else has changed meanwhile stays. */
  take(write, { id, recordId }, address) {
    const draft = catchDrafts.get(recordId)
    if (!draft) return
    const photos = draft.photos.map(each => (each === referenceTo(id) ? address : each))
    write.put(catchDrafts, { ...draft, photos })
  },
  send(file, { id, recordId }, options) {
    const { place, fishTime } = catchDrafts.get(recordId) ?? {}
    return uploadCatchPhoto(file, { uploadId: id, position: place?.position, fishTime }, options)
  },
}

/** They go up while the rest is still being filled in. */
export const uploadDraftPhotos = (signal: AbortSignal) => uploadPhotos({ [draftPhotos]: kind }, signal)

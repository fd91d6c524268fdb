/*
 * Finds what is handed over of a catch and not finished yet, and lays it over the detail that the
 * server gave. Without such a draft there is no version, and so nothing to lay over.
 */
import { absoluteImageUrl } from '../../common/imageUrl'
import { waitingPhotoOf } from '../../media/picture'
import { type OwnFields, withDecisions, withPhotosNamed } from '../../shared/catchFields'
import type { Version } from '../drafts/catchDraft'
import { catchDrafts, isFinished } from '../drafts/catchDrafts'
import type { CatchDetail } from './catchDetail'

/** What the user has handed over of a catch, and the server doesn't have yet. */
export const unsentEdit = (id: string): Version | undefined =>
  catchDrafts.items.find(draft => draft.catchId === id && !isFinished(draft))?.handedOver

const ownFields: OwnFields<CatchDetail> = {
  fish: ['fishId', 'fishName', 'fishImage'],
  place: ['position', 'address', 'city', 'inCity'],
}

/** As this page names the photos of a catch. */
const shownPhoto = (photo: string) => (waitingPhotoOf(photo) ? photo : absoluteImageUrl(photo))

export function withEdit(detail: CatchDetail, { edits, photos, fish, place, ...told }: Version): CatchDetail {
  // With no place in the version, position, address and city turn undefined here instead of
  // keeping the server's values.
  const there: CatchDetail = {
    ...detail,
    ...told,
    ...fish,
    fishImage: fish && absoluteImageUrl(fish.fishImage),
    position: place?.position,
    address: place?.address,
    city: place?.city,
    photos: photos.map(shownPhoto),
  }
  const shown = withDecisions(detail, there, withPhotosNamed(edits, shownPhoto), ownFields)
  // The flag is turned round: a decided `isShared` of false gives `isPrivate` true. Undecided, the
  // server's value stays.
  return { ...shown, isPrivate: 'isShared' in edits ? !told.isShared : detail.isPrivate }
}

/*
 * Holds the ways to begin a catch or go on with one, each of which ends in false when it is broken
 * off. A single photo from the camera or an album passes through fillIn, which stores it with a
 * new draft, asks for the place and then opens the form. Several photos go together to the quick
 * record page.
 */
import { convertCoordinates, type Gcj02 } from '../../base/coordinates'
import { tellUnsaved } from '../../common/popups/attempt'
import { showToast } from '../../common/popups/toast'
import { untilKept } from '../../common/popups/untilKept'
import { isNear } from '../../location/nearness'
import type { NamedPlace } from '../../location/resolvePlace'
import { choosePhotosFromAlbums } from '../../media/choosePhotos'
import { photoCameraPage } from '../../media/pages'
import { type PhotoInfo, photoInHand, tellUnreadable } from '../../media/photoInfo'
import { referenceTo } from '../../media/picture'
import { addPhoto } from '../../media/uploads/waitingPhotos'
import { push } from '../../navigation/stack'
import { askForMotion } from '../../platform/orientation'
import { mostAtOnce } from '../../shared/formLimits'
import { writeRecords } from '../../store/writeRecords'
import type { CatchWay } from '../catchWay'
import { newDraft, placeOfPhoto } from '../drafts/catchDraft'
import { catchDrafts } from '../drafts/catchDrafts'
import { choosePlace } from '../drafts/choosePlace'
import { positionNow } from '../drafts/photoSources'
import { catchPublishPage, quickCatchRecordPage } from '../pages'

export const photographCatch: CatchWay = async place => {
  // Comes before the first await, because browsers that ask permission for motion sensors do so
  // only in direct response to a tap.
  askForMotion()
  const file = await push(photoCameraPage)
  if (!file) return false
  const photo = await photoInHand(file).catch(() => undefined)
  if (photo) return fillIn(photo, 'camera', place)
  tellUnreadable([file.name])
  return false
}

export const chooseCatchPhoto: CatchWay = async place => {
  const [photo] = (await choosePhotosFromAlbums(1)) ?? []
  return photo ? fillIn(photo, 'album', place) : false
}

export const recordSeveral: CatchWay = async place => {
  const chosen = await choosePhotosFromAlbums(mostAtOnce)
  if (!chosen) return false
  const near = place && convertCoordinates(place.position, 'gcj02')
  // A photo's own position wins; the place of the page only fills the gap.
  const photos = chosen.map(photo => ({ ...photo, position: photo.position ?? near }))
  return (await push(quickCatchRecordPage, { photos })) ?? false
}

export const goOnWith =
  (draftId: string): CatchWay =>
  async () =>
    (await push(catchPublishPage, { draftId })) ?? false

/** Back to the photos of a quick record that are not catches yet. */
export const goOnWithCards: CatchWay = async () => (await push(quickCatchRecordPage, {})) ?? false

/** The photo is on the phone before anything else is asked. */
async function fillIn(photo: PhotoInfo, source: 'camera' | 'album', near?: NamedPlace): Promise<boolean> {
  // An album photo may have been taken elsewhere, so where the user is now says nothing about it.
  const own = source === 'camera' ? await positionNow() : undefined
  // The photo's own place comes first, then that of the page. When the user is near the page's
  // place, known stays undefined and the draft takes his position instead.
  const known = placeOfPhoto(photo) ?? knownPlace(near, own)
  const draft = newDraft({
    photos: [referenceTo(photo.id)],
    fishTime: photo.takenAt.getTime(),
    place: known ?? placeOfPhoto({ ...photo, position: own }),
  })
  try {
    const store = () =>
      writeRecords(write => {
        // Draft and photo go into the same write, and recordId ties them together, so that
        // photosOf finds the photo by the draft's id.
        write.put(catchDrafts, draft)
        const { id, hash } = photo
        addPhoto(write, photo.bytes, { id, hash, kind: 'catch', recordId: draft.id })
      })
    await untilKept(store)
    // Without a known place that page begins where the user is.
    if (await choosePlace(draft, { source, ...known })) return goOnWith(draft.id)()
    // The user left the place page without choosing, but the draft was stored before it opened.
    showToast('已存为草稿，点“发渔获”可继续填写')
  } catch (error) {
    // The form's promise is returned without await, so a failure there reaches the caller and is
    // not told here as unsaved.
    tellUnsaved(error)
  }
  return false
}

/** That of the page where it began. If the user is near there now, his own is better. */
const knownPlace = (near?: NamedPlace, own?: Gcj02) =>
  near && !(own && isNear(own, near.position))
    ? { position: convertCoordinates(near.position, 'gcj02'), address: near.name }
    : undefined

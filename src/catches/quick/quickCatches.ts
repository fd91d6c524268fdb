import { showToast } from '../../common/popups/toast'
import type { PhotoInfo } from '../../media/photoInfo'
import { referenceTo, waitingPhotoOf } from '../../media/picture'
import { addPhoto, removePhoto, waitingPhotos } from '../../media/uploads/waitingPhotos'
import { RecordList } from '../../store/RecordList'
import { type RecordWrite, writeRecords } from '../../store/writeRecords'
import { cardFields, isFinished, type QuickCatch, readQuickCatch, unsent } from './quickCatch'

/** The cards of the quick record. They stay until each is saved or cancelled, whatever becomes of page and app. */
export const quickCatches = new RecordList<QuickCatch>('quick_catches', {
  id: 'hash',
  read: readQuickCatch,
  write: cardFields,
})

/** Those that are neither saved nor cancelled. */
export const openCards = () => quickCatches.items.filter(card => !isFinished(card))

/** Gives each photo a card, and keeps both before anything is sent. Gives the hashes of those that are new. */
export async function addQuickCatches(photos: readonly PhotoInfo[]): Promise<string[]> {
  await quickCatches.load()
  const added = new Map<string, PhotoInfo>()
  for (const photo of photos) {
    const hash = photo.hash ?? photo.id
    if (added.has(hash) || quickCatches.get(hash)) showToast('图片重复，请勿重复上传')
    else added.set(hash, photo)
  }
  await writeRecords(write => {
    for (const [hash, photo] of added) {
      addPhoto(write, photo.file, { id: photo.id, kind: 'quickCatch', recordId: hash })
      write.put(quickCatches, cardOf(photo, hash))
    }
  })
  return [...added.keys()]
}

const cardOf = ({ id, position, takenAt }: PhotoInfo, hash: string): QuickCatch => ({
  ...unsent,
  hash,
  localImg: referenceTo(id),
  fishLengthEs: true,
  fishWeightEs: true,
  position,
  fishTime: takenAt.getTime() / 1000,
  release: 0,
  shareFriends: 1,
})

/** Finished cards stay for the rest of a visit, and go when the page is opened again. */
export async function forgetFinished() {
  await quickCatches.load()
  await writeRecords(write => {
    for (const card of quickCatches.items) if (isFinished(card)) forget(write, card)
  })
}

/** The server has lost the card, and maybe its photo: both are handed over again. */
export const handOverAgain = (card: QuickCatch) =>
  writeRecords(write => {
    const photo = waitingPhotos.get(waitingPhotoOf(card.localImg) ?? '')
    if (photo) write.put(waitingPhotos, { ...photo, address: undefined })
    write.put(quickCatches, { ...card, ...unsent, failure: '保存失败' })
  })

export function forget(write: RecordWrite, { hash, localImg }: QuickCatch) {
  removePhoto(write, waitingPhotoOf(localImg) ?? '')
  write.remove(quickCatches, hash)
}

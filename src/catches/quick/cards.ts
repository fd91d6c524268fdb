import { showToast } from '../../common/popups/toast'
import { untilKept } from '../../common/popups/untilKept'
import type { PhotoInfo } from '../../media/photoInfo'
import { referenceTo } from '../../media/picture'
import { addPhoto } from '../../media/uploads/waitingPhotos'
import { writeRecords } from '../../store/writeRecords'
import { type CatchDraft, newDraft, placeOfPhoto, wordsOf } from '../drafts/catchDraft'
import { catchDrafts, forgetDraft, isFinished, isToldOf, loadDrafts, quickCards } from '../drafts/catchDrafts'

/**
 * Gives each photo a card, and keeps both before anything is sent. Gives the id of the first.
 * @param entered a card whose words it takes over
 */
export async function addCards(
  photos: readonly PhotoInfo[],
  entered?: CatchDraft,
): Promise<string | undefined> {
  await loadDrafts()
  const open = quickCards().filter(each => !isFinished(each))
  const known = new Set(open.map(({ card }) => card!.hash))
  const cards = new Map<PhotoInfo, CatchDraft>()
  for (const photo of photos) {
    const { id, hash = id, takenAt } = photo
    const isNew = known.size < known.add(hash).size
    if (!isNew) showToast('图片重复，请勿重复上传')
    else
      cards.set(
        photo,
        newDraft({
          ...(entered && wordsOf(entered)),
          photos: [referenceTo(id)],
          fishTime: takenAt.getTime(),
          place: entered?.place ? { ...entered.place, photo: undefined } : placeOfPhoto(photo),
          card: { hash, isNamed: false },
        }),
      )
  }
  const store = () =>
    writeRecords(write => {
      for (const [{ id, hash, bytes }, draft] of cards) {
        addPhoto(write, bytes, { id, hash, kind: 'catch', recordId: draft.id })
        write.put(catchDrafts, draft)
      }
    })
  await untilKept(store)
  return [...cards.values()][0]?.id
}

/** Finished cards stay for the rest of a visit, and go when the page is opened again. */
export async function forgetFinished() {
  await loadDrafts()
  await writeRecords(write => {
    for (const card of quickCards()) if (isFinished(card) && !isToldOf(card)) forgetDraft(write, card)
  })
}

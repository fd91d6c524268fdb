/*
 * Sends forms that were handed over but not finished, one after another. For each, the photos are
 * uploaded first, then the form is posted with their addresses. Success clears the entry together
 * with its draft, while a final failure clears only the entry, so the user can open the draft and
 * try again.
 */
import { anyRecord, type LooseRecord, number } from '../base/readers'
import { errorText } from '../common/loading/LoadState'
import { showToast, showToastNext } from '../common/popups/toast'
import { type HandedOver, handedOver, isUnderWay, whileUnderWay } from '../media/handedOver'
import { waitingPhotoOf, webAddressOf } from '../media/picture'
import { PhotoLostError, uploadPhoto } from '../media/uploads/uploadPhotos'
import { removePhoto, waitingPhotos } from '../media/uploads/waitingPhotos'
import { mayPass } from '../net/errors'
import { keepTrying } from '../net/keepTrying'
import { sendInTurn, whileWanted } from '../net/sendInTurn'
import { deployment } from '../platform/deployment'
import { listNamed } from '../store/RecordList'
import { session } from '../store/session'
import { writeRecords } from '../store/writeRecords'

/**
 * `never` lets functions with different form types share one table; the caller has to cast.
 */
type Post = (form: never) => Promise<unknown>

/** By the lists of their drafts. */
const posts: Record<string, () => Promise<Post>> = {
  // Imported on demand, so the code of these pages loads only when such a form is left.
  review_drafts: async () => (await import('../waters/reviews/api')).saveReview,
  ticket_drafts: async () => (await import('../community/api')).saveTicket,
  correction_drafts: async () => (await import('../community/userReports')).sendReport,
  fish_error_drafts: async () => (await import('../community/userReports')).sendReport,
}

/** For a service. The system has ended the app while a form was on its way, or its user had to sign in again. */
export async function sendLeftForms(signal: AbortSignal) {
  // Passes over forms that are being sent already, those that need a login while nobody is signed
  // in, and lists without a sender.
  const next = () =>
    handedOver.items.find(
      left => !isUnderWay(left) && (session.signedIn || left.isGuests) && posts[left.list],
    )
  await sendInTurn(
    next,
    left =>
      whileUnderWay(left.id, () =>
        whileWanted(
          () => handedOver.get(left.id) !== undefined,
          signal,
          life => goOn(left, life),
        ),
      ),
    signal,
  )
}

async function goOn(left: HandedOver, life: AbortSignal) {
  const { id, name, done, failed, form } = left
  // It knows no drafts, and would have twice what may have arrived.
  if (!deployment.ownServer) {
    await handedOver.remove(id)
    return showToastNext(`${name}可能没有提交成功，请打开后重新提交`)
  }
  // `keepTrying` repeats this as a whole. The `draftId` is the same each time, so the tries can be
  // recognized as one form.
  const send = async () => {
    const post = await posts[left.list]!()
    const pictures = await upload(left, life)
    life.throwIfAborted()
    await post({ ...form, pictures, draftId: id } as never)
  }
  try {
    await keepTrying(send, mayPass, life)
    await forget(left)
    showToast(done)
  } catch (error) {
    // The entry stays, so a later round can find it again.
    if (life.aborted) return
    await handedOver.remove(id)
    showToast(`${name}未能提交：${errorText(error, failed)}`)
  }
}

async function upload({ photos }: HandedOver, life: AbortSignal): Promise<string[]> {
  await waitingPhotos.load()
  const addresses: string[] = []
  for (const photo of photos) {
    // A photo with a web address is used as it is; only the others need their waiting file.
    const waiting = waitingPhotos.get(waitingPhotoOf(photo) ?? '')
    const address = webAddressOf(photo) ?? (waiting && (await uploadPhoto(waiting, life)))
    // Without this the form would go out with fewer pictures than its user chose.
    if (!address) throw new PhotoLostError()
    addresses.push(address)
  }
  return addresses
}

/** The form is empty then, unless its user has gone on writing. */
async function forget({ id, at, list, formId, photos }: HandedOver) {
  const drafts = listNamed(list)
  await drafts.load()
  const draft: LooseRecord | undefined = anyRecord(drafts.get(formId))
  await writeRecords(write => {
    write.remove(handedOver, id)
    // With `at` 1000, a draft updated at 1200 stays along with its photos, and one updated at 1000
    // goes. A missing time counts as 0.
    if ((number(draft?.updatedAt) ?? 0) > at) return
    write.remove(drafts, formId)
    for (const photo of photos) removePhoto(write, waitingPhotoOf(photo) ?? '')
  })
}

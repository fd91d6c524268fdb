import { optional, record, text } from '../base/readers'
import { errorText } from '../common/loading/LoadState'
import { showToast } from '../common/popups/toast'
import { addPhoto, removePhoto, waitingPhotos } from '../media/uploads/waitingPhotos'
import { mayPass } from '../net/errors'
import { keepTrying } from '../net/keepTrying'
import { sendInTurn, whileWanted } from '../net/sendInTurn'
import { RecordList } from '../store/RecordList'
import { session } from '../store/session'
import { writeRecords } from '../store/writeRecords'
import { modifyUserInfo } from './api'

/** A chosen avatar until the server has it, and the saved form that waits for its address. */
interface ProfileDraft {
  id: string
  photoId?: string
  /** Where older versions noted the address of a photo that was up. */
  avatarUrl?: string
  saved?: { nickName: string; province?: string; city?: string }
}

const drafts = new RecordList<ProfileDraft>('profile_drafts', {
  read: record({
    id: text,
    photoId: optional(text),
    avatarUrl: optional(text),
    saved: optional(record({ nickName: text, province: optional(text), city: optional(text) })),
  }),
})

/** An account has one profile. */
const id = 'own'

const profileDraft = () => drafts.get(id)
export const loadProfileDraft = () => Promise.all([drafts.load(), waitingPhotos.load()])

/** The photo of an avatar that the server does not have yet. */
export const avatarPhoto = () => waitingPhotos.get(profileDraft()?.photoId ?? '')

/** Where the chosen avatar lies, once it is up. */
export const newAvatarUrl = () => avatarPhoto()?.address ?? profileDraft()?.avatarUrl

/** What was saved and still waits for its avatar. */
export const waitingProfile = () => profileDraft()?.saved

export const isAvatarUnsaved = () => profileDraft() !== undefined && !waitingProfile()

/** In place of an avatar that was chosen before. */
export async function chooseAvatar(picture: Blob) {
  await drafts.load()
  const before = profileDraft()?.photoId
  await writeRecords(write => {
    if (before) removePhoto(write, before)
    write.put(drafts, { id, photoId: addPhoto(write, picture, { kind: 'avatar', recordId: id }) })
  })
}

/** Submits the form as soon as the avatar is up. */
export const saveWithAvatar = (saved: ProfileDraft['saved']) => drafts.put({ ...profileDraft(), id, saved })

export const forgetProfileDraft = () =>
  writeRecords(write => {
    const photoId = profileDraft()?.photoId
    if (photoId) removePhoto(write, photoId)
    write.remove(drafts, id)
  })

/** Whoever leaves the form without saving has changed nothing. */
export async function forgetUnsavedAvatar() {
  await loadProfileDraft()
  if (isAvatarUnsaved()) await forgetProfileDraft()
}

/** Submits what was saved while its avatar was still on its way. */
export const sendSavedProfile = (signal: AbortSignal) =>
  sendInTurn(
    savedDraft,
    draft =>
      whileWanted(
        () => savedDraft() === draft,
        signal,
        life => submit(draft, life),
      ),
    signal,
  )

function savedDraft() {
  const draft = session.signedIn ? profileDraft() : undefined
  return draft?.saved && newAvatarUrl() ? draft : undefined
}

async function submit(draft: ProfileDraft, life: AbortSignal) {
  try {
    await keepTrying(() => modifyUserInfo({ ...draft.saved!, avatarUrl: newAvatarUrl() }), mayPass, life)
    showToast('提交成功，审核后自动更新')
    await forgetProfileDraft()
  } catch (error) {
    if (life.aborted) return
    showToast(errorText(error, '保存失败'))
    await drafts.put({ ...draft, saved: undefined })
  }
}

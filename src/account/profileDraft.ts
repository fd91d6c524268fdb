import { optional, record, text } from '../base/values'
import { errorText } from '../common/loading/LoadState'
import { showToast } from '../common/popups/toast'
import type { PhotoTaker } from '../media/uploads/uploadPhotos'
import { addPhoto, removePhoto } from '../media/uploads/waitingPhotos'
import { mayPass } from '../net/errors'
import { keepTrying } from '../net/keepTrying'
import { sendInTurn, whileWanted } from '../net/sendInTurn'
import { RecordList } from '../store/RecordList'
import { session } from '../store/session'
import { writeRecords } from '../store/writeRecords'
import { modifyUserInfo } from './api'

/** A chosen avatar until the server has it, and the saved form that waits for its address. */
export interface ProfileDraft {
  id: string
  /** On its way; afterwards its address stands here. */
  photoId?: string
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
export const avatarPhotos = 'avatar'

export const profileDraft = () => drafts.get(id)
export const loadProfileDraft = () => drafts.load()

/** In place of an avatar that was chosen before. */
export async function chooseAvatar(picture: Blob) {
  await drafts.load()
  const before = profileDraft()?.photoId
  await writeRecords(write => {
    if (before) removePhoto(write, before)
    write.put(drafts, { id, photoId: addPhoto(write, picture, { kind: avatarPhotos, recordId: id }) })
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

export const takeAvatar: PhotoTaker = (write, { id: photoId }, avatarUrl) => {
  const draft = profileDraft()
  if (draft?.photoId === photoId) write.put(drafts, { ...draft, photoId: undefined, avatarUrl })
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
  return draft?.saved && draft.avatarUrl ? draft : undefined
}

async function submit(draft: ProfileDraft, life: AbortSignal) {
  try {
    await keepTrying(() => modifyUserInfo({ ...draft.saved!, avatarUrl: draft.avatarUrl }), mayPass, life)
    showToast('提交成功，审核后自动更新')
    await forgetProfileDraft()
  } catch (error) {
    if (life.aborted) return
    showToast(errorText(error, '保存失败'))
    await drafts.put({ ...draft, saved: undefined })
  }
}

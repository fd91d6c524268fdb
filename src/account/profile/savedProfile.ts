import { compareStructural } from 'mobx'
import { type EditTimes, readEditTimes } from '../../base/editTimes'
import { map, optional, type Reader, record, text } from '../../base/readers'
import { errorText } from '../../common/loading/LoadState'
import { showToast } from '../../common/popups/toast'
import { photosOf, removePhoto, waitingPhotos } from '../../media/uploads/waitingPhotos'
import { mayPass } from '../../net/errors'
import { keepTrying } from '../../net/keepTrying'
import { sendInTurn, whileWanted } from '../../net/sendInTurn'
import { RecordList } from '../../store/RecordList'
import { session } from '../../store/session'
import { type RecordWrite, writeRecords } from '../../store/writeRecords'
import { modifyUserInfo } from '../api'

/** What the user has saved of his profile, and the server doesn't have yet. The photo of an avatar lies beside it. */
interface SavedProfile {
  id: string
  nickName?: string
  /** Where older versions noted the address of an avatar that was up. */
  avatarUrl?: string
  /** When he changed what waits here: "nickName", "avatarUrl". */
  edits: EditTimes
}

/** From versions that sent the name only together with the avatar, and dated nothing. */
const former = map(
  record({
    id: text,
    avatarUrl: optional(text),
    saved: optional(record({ nickName: text })),
  }),
  ({ saved, ...others }): SavedProfile => ({
    ...others,
    nickName: saved?.nickName,
    edits: saved ? { nickName: 1, avatarUrl: 1 } : {},
  }),
)
const present = record({
  id: text,
  nickName: optional(text),
  avatarUrl: optional(text),
  edits: readEditTimes,
})
const read: Reader<SavedProfile> = value => present(value) ?? former(value)

const list = new RecordList<SavedProfile>('profile_drafts', { read })

/** An account has one profile. */
const id = 'own'

export const loadSavedProfile = () => Promise.all([list.load(), waitingPhotos.load()])

const editsWaiting = (): EditTimes => list.get(id)?.edits ?? {}

export const waitingName = () => (editsWaiting().nickName ? list.get(id)?.nickName : undefined)

/** The photo of a saved avatar that the server doesn't have yet. */
export const waitingAvatar = () => (editsWaiting().avatarUrl ? photosOf('avatar', id)[0] : undefined)

const avatarAddress = () => waitingAvatar()?.address ?? list.get(id)?.avatarUrl

/** The photo has to be handed over to the owner that this gives, in the same step. */
export function sendLater(write: RecordWrite, { nickName = waitingName(), edits }: Omit<SavedProfile, 'id'>) {
  if (edits.avatarUrl) for (const photo of photosOf('avatar', id)) removePhoto(write, photo.id)
  write.put(list, { id, nickName, avatarUrl: undefined, edits: { ...editsWaiting(), ...edits } })
  return { kind: 'avatar', recordId: id } as const
}

/** The server has these, or has refused them. What was saved meanwhile goes on waiting. */
export async function forgetSent(sent: EditTimes) {
  await loadSavedProfile()
  const left = Object.entries(editsWaiting()).filter(([field, time]) => time > (sent[field] ?? 0))
  await writeRecords(write => {
    if (!left.some(([field]) => field === 'avatarUrl'))
      for (const photo of photosOf('avatar', id)) removePhoto(write, photo.id)
    if (left.length === 0) write.remove(list, id)
    else
      write.put(list, { id, nickName: waitingName(), avatarUrl: undefined, edits: Object.fromEntries(left) })
  })
}

/** Tells the server what was saved: the name at once, the avatar when it is up. */
export const sendSavedProfile = (signal: AbortSignal) =>
  sendInTurn(
    dueEdits,
    due =>
      whileWanted(
        () => compareStructural(dueEdits(), due),
        signal,
        life => send(due, life),
      ),
    signal,
  )

/** Of an avatar that the image host refuses, the user has to hear. */
function dueEdits(): EditTimes | undefined {
  if (!session.signedIn) return undefined
  const { avatarUrl, ...words } = editsWaiting()
  const isAvatarDue = avatarUrl && (avatarAddress() ?? waitingAvatar()?.refusal)
  const due = isAvatarDue ? { ...words, avatarUrl } : words
  return Object.keys(due).length > 0 ? due : undefined
}

async function send(due: EditTimes, life: AbortSignal) {
  const { nickName: present = '', province, city } = session.user ?? {}
  const refusal = due.avatarUrl && waitingAvatar()?.refusal
  const nickName = waitingName() ?? present
  const avatarUrl = due.avatarUrl ? avatarAddress() : undefined
  try {
    if (avatarUrl || due.nickName)
      await keepTrying(() => modifyUserInfo({ nickName, province, city, avatarUrl }, due), mayPass, life)
    if (refusal) showToast(`头像未能更新：${refusal}`)
    else if (compareStructural(due, editsWaiting())) showToast('提交成功，审核后自动更新')
  } catch (error) {
    if (life.aborted) return
    showToast(errorText(error, '保存失败'))
    // A refused name doesn't take the avatar along, which goes next.
    if (due.nickName && due.avatarUrl) return forgetSent({ nickName: due.nickName })
  }
  await forgetSent(due)
}

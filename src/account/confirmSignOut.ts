/*
 * Asks before a sign-out and carries it out, telling the user first what stays on the phone and
 * what has not reached the cloud. With everything sent, a plain yes or no is enough; otherwise the
 * user may send first, and is then signed out only if nothing is left unsent.
 */
import { when } from 'mobx'
import { countUnsentCatches, stillSeenText } from '../catches/unpublished'
import { askChoice, askQuestion } from '../common/popups/dialogs'
import { showToastNext } from '../common/popups/toast'
import { countUnsent, loadOwnThings } from '../objects/countUnsent'
import { cloudSync } from '../objects/sync/cloudSync'
import { ownLists } from '../objects/sync/syncHandlers'
import { isRecordedHere } from '../objects/tracks/trackSession'
import { trackSessions } from '../objects/tracks/trackStore'
import { loginOf } from '../store/formerLogins'
import { session } from '../store/session'
import { signOut } from './signOut'

/** Gives whether the user has signed out. */
export async function confirmSignOut(): Promise<boolean> {
  // The counts decide both the text and the kind of question, so the user's things have to be read
  // before either is made.
  await loadOwnThings()
  const question = { title: '退出登录', content: `确认退出当前账号吗？${await whatStays()}` }
  const confirmed = isAllInCloud()
    ? await askQuestion({ ...question, confirm: '确认退出' })
    : await askAboutUnsent(question)
  if (confirmed) await signOut()
  return confirmed
}

const isAllInCloud = () => Object.values(countUnsent()).every(count => count === 0)

/** Whoever sends his things first is signed out once all of them have gone up. */
async function askAboutUnsent({ title, content }: { title: string; content: string }): Promise<boolean> {
  const choices = [
    { label: '同步云端后退出', value: 'send' },
    { label: '确认退出', value: 'leave' },
  ] as const
  const choice = await askChoice(choices, { title, message: content })
  // Leaving at once is a yes; any answer other than the two choices counts as a no.
  if (choice !== 'send') return choice === 'leave'
  // Remembered before the long waits, to be compared with the session after them.
  const { userId } = session
  // A track still being recorded on this phone is finished before the backup begins, so that the
  // backup comes after its last change. The recording code is loaded only when it is needed.
  if (trackSessions.live.some(isRecordedHere)) {
    const { recording } = await import('../tracks/recording/recording')
    await recording.finish()
  }
  // One may be running that began before the last changes.
  await when(() => !cloudSync.busy)
  await cloudSync.backupToCloud()
  // The account may have ended or changed during the upload. A yes here would sign out whoever is
  // signed in now.
  if (!session.signedIn || session.userId !== userId) return false
  // Success is judged by counting again, not by the backup having returned.
  if (isAllInCloud()) return true
  void showToastNext('还有内容没有同步到云端，账号仍未退出')
  return false
}

/** Nobody sees an account's records on this phone until it signs in again. */
async function whatStays(): Promise<string> {
  // If the catches cannot be counted, both numbers become 0 and the question is asked without
  // them, so a failure here does not block the sign-out.
  const { unpublished, stillSeen } = await countUnsentCatches().catch(() => ({
    unpublished: 0,
    stillSeen: 0,
  }))
  const waiting = unpublished > 0 ? `还有${unpublished}条渔获没有发布，要等您在这部手机上再次登录。` : ''
  const catches = waiting + stillSeenText(stillSeen)
  const { kept, deleted } = countUnsent()
  const inCloud = deleted > 0 ? `您删除的${deleted}项还在云端，同步后才会从其他手机上消失。` : ''
  // Without live things there is nothing to say about staying on the phone. With 2 deletions still
  // unsent, the text is then only that on the catches and the sentence on those 2.
  if (ownLists.every(({ live }) => live.length === 0)) return catches + inCloud
  const login = loginOf(session.userId) ?? '原来的账号'
  const stay = `标记、测量和轨迹会留在这部手机上，您用${login}再次登录后才能看到，登录需要网络。`
  const unsent = kept > 0 ? `其中${kept}项还没有同步到云端。` : ''
  const track = trackSessions.live.some(isRecordedHere) ? '正在记录的轨迹会就此结束。' : ''
  return catches + stay + unsent + track + inCloud
}

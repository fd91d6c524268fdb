import { askQuestion } from '../common/popups/dialogs'
import { countUnsent } from '../objects/countUnsent'
import { mapObjects } from '../objects/mapObjectStore'
import { trackSessions } from '../tracks/trackStore'
import { signOut } from './signOut'

/** Gives whether the user has signed out. */
export async function confirmSignOut(): Promise<boolean> {
  const confirmed = await askQuestion({
    title: '退出登录',
    content: `确认退出当前账号吗？${await whatStays()}`,
    confirm: '确认退出',
  })
  if (confirmed) await signOut()
  return confirmed
}

/** Records stay on the phone after a logout, also on a friend's. */
async function whatStays(): Promise<string> {
  const lists = [mapObjects, trackSessions]
  await Promise.allSettled(lists.map(list => list.load()))
  if (lists.every(({ live }) => live.length === 0)) return ''
  const unsent = countUnsent()
  const stay = '标记、测量和轨迹会留在这部手机上，用它的人都能看到'
  return unsent > 0 ? `${stay}，其中${unsent}项还没有同步到云端。` : `${stay}。`
}

import { countUnsentCatches, stillSeenText } from '../catches/unpublished'
import { askQuestion } from '../common/popups/dialogs'
import { countUnsent, loadOwnThings } from '../objects/countUnsent'
import { ownLists } from '../objects/sync/syncHandlers'
import { deployment } from '../platform/deployment'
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

/** How a deletion ends; what the maker's server does nobody knows. */
const gone = deployment.ownServer ? '从其他手机上消失，30天后从云端清除' : '消失'

/** Records stay on the phone after a logout, also on a friend's. */
async function whatStays(): Promise<string> {
  await loadOwnThings()
  const { unpublished, stillSeen } = await countUnsentCatches().catch(() => ({
    unpublished: 0,
    stillSeen: 0,
  }))
  const waiting = unpublished > 0 ? `还有${unpublished}条渔获没有发布，要等您在这部手机上再次登录。` : ''
  const catches = waiting + stillSeenText(stillSeen)
  const { kept, deleted } = countUnsent()
  const inCloud = deleted > 0 ? `您删除的${deleted}项还在云端，同步后才会${gone}。` : ''
  if (ownLists.every(({ live }) => live.length === 0)) return catches + inCloud
  const stay = '标记、测量和轨迹会留在这部手机上，不登录也能看到，换账号登录时看不到'
  return `${catches}${stay}${kept > 0 ? `，其中${kept}项还没有同步到云端。` : '。'}${inCloud}`
}

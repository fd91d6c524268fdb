import { askQuestion } from '../common/popups/dialogs'
import { signOut } from './signOut'

/** Gives whether the user has signed out. */
export async function confirmSignOut(): Promise<boolean> {
  const confirmed = await askQuestion({
    title: '退出登录',
    content: '确认退出当前账号吗？',
    confirm: '确认退出',
  })
  if (confirmed) await signOut()
  return confirmed
}

import { reaction, when } from 'mobx'
import { popups, showToast } from '../common/popups/toast'
import { openLogin } from '../navigation/requireSignIn'
import { goTo, pageStack } from '../navigation/stack'
import { onSessionExpired } from '../net/expiredLogin'
import { recordOwner } from '../store/recordOwner'
import { session } from '../store/session'

/**
 * When a login has expired, the login page opens over the shown pages, which go on afterwards. If another account signs
 * in, they are closed, as they belong to the former user; only the main screen stays.
 */
export function askForNewLogins() {
  onSessionExpired(async refused => {
    // During the start, the main screen would replace the login page, so it has to be there first.
    await when(() => pageStack.path !== '/')
    if (await forgetIfRemoved(refused)) return
    showToast('登录状态已失效，请重新登录')
    const owner = recordOwner()
    await popups.restBusyDuring(openLogin)
    // Whoever has turned back may sign in later.
    void when(() => session.signedIn).then(async () => {
      if (recordOwner() !== owner) await (await import('../catches/unpublished')).tellUnpublished(owner)
    })
  })

  let former = { id: session.user?.id, leftAt: 0 }
  reaction(
    () => session.user?.id,
    (id, before) => {
      if (!id) former = { id: before, leftAt: performance.now() }
      else if (id !== former.id) pageStack.closeOpenedBefore(former.leftAt)
    },
  )
}

/** The phone may have asked for the end of the account and never heard the answer. Gives whether the account is gone. */
async function forgetIfRemoved({ token, userId }: { token: string; userId: string }): Promise<boolean> {
  const [{ isAccountRemoved }, { forgetAccount }] = await Promise.all([
    import('../account/api'),
    import('../account/forgetAccount'),
  ])
  if (!(await isAccountRemoved(token))) return false
  await forgetAccount(userId)
  showToast('账号已注销')
  goTo('/login')
  return true
}

import { reaction, when } from 'mobx'
import { popups, showToast } from '../common/popups/toast'
import { openLogin } from '../navigation/requireSignIn'
import { goTo, pageStack } from '../navigation/stack'
import { onSessionExpired, type RefusedLogin } from '../net/expiredLogin'
import { accountOf, recordOwner } from '../store/recordOwner'
import { session } from '../store/session'

/**
 * When a login has expired, the login page opens over the shown pages, which go on afterwards. If another account signs
 * in, they are closed, as they belong to the former user; only the main screen stays.
 */
export function askForNewLogins() {
  onSessionExpired(async refused => {
    // During the start, the main screen would replace the login page, so it has to be there first.
    await when(() => pageStack.path !== '/')
    const owner = recordOwner()
    await popups.restBusyDuring(() => askAgain(refused))
    // Whoever has turned back may sign in later.
    void when(() => session.signedIn).then(async () => {
      if (recordOwner() !== owner) await tellLeftBehind(owner)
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

async function askAgain({ token, userId }: RefusedLogin) {
  const { isAccountRemoved } = await import('../account/api')
  if (await isAccountRemoved(token)) {
    const { forgetAccount, removalAsked, tellRemoval } = await import('../account/removal/forgetAccount')
    // This phone has asked for it and never heard the answer.
    if (removalAsked.get() === userId) {
      await forgetAccount(userId)
      showToast('账号已注销')
      return goTo('/login')
    }
    await tellRemoval()
  } else showToast('登录状态已失效，请重新登录')
  await openLogin()
}

/** What waits for an account that is gone is offered to whoever signs in. */
async function tellLeftBehind(owner: string) {
  const [{ fetchGoneAccounts }, { tellUnpublished }] = await Promise.all([
    import('../account/api'),
    import('../catches/unpublished'),
  ])
  const gone = await fetchGoneAccounts([accountOf(owner)]).catch(() => [])
  if (gone.length === 0) await tellUnpublished(owner)
}

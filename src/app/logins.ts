import { reaction, when } from 'mobx'
import { popups, showToast } from '../common/popups/toast'
import { openLogin } from '../navigation/requireSignIn'
import { goTo, pageStack } from '../navigation/stack'
import { loginExpiredText } from '../net/errors'
import { onSessionExpired, type RefusedLogin } from '../net/expiredLogin'
import { session } from '../store/session'

/**
 * When a login has expired, the login page opens over the shown pages, which go on afterwards. If another account signs
 * in, they are closed, as they belong to the former user; only the main screen stays.
 */
export function askForNewLogins() {
  onSessionExpired(async refused => {
    // During the start, the main screen would replace the login page, so it has to be there first.
    await when(() => pageStack.path !== '/')
    await popups.restBusyDuring(() => askAgain(refused))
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
    if (removalAsked(userId).get()) {
      await forgetAccount(userId)
      // Somebody may have signed in meanwhile, in another window.
      return session.signedIn ? undefined : goTo('/login')
    }
    await tellRemoval(userId)
  } else showToast(loginExpiredText)
  if (!session.signedIn) await openLogin()
}

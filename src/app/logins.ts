import { reaction, when } from 'mobx'
import { popups, showToast } from '../common/popups/toast'
import { openLogin } from '../navigation/requireSignIn'
import { goTo, pageStack } from '../navigation/stack'
import { loginExpiredText } from '../net/errors'
import { onSessionExpired } from '../net/expiredLogin'
import { session } from '../store/session'

/**
 * When a login has expired, the login page opens over the shown pages, which go on afterwards. If another account signs
 * in, they are closed, as they belong to the former user; only the main screen stays.
 */
export function askForNewLogins() {
  onSessionExpired(async isSignedOut => {
    // During the start, the main screen would replace the login page, so it has to be there first.
    await when(() => pageStack.path !== '/')
    if (isSignedOut) return leaveAll()
    await popups.restBusyDuring(askAgain)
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

/** No page of the user's stays open for whoever holds the phone now. */
function leaveAll() {
  showToast('账号已退出登录，请重新登录')
  goTo('/login')
}

async function askAgain() {
  showToast(loginExpiredText)
  if (!session.signedIn) await openLogin()
}

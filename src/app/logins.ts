import { reaction, when } from 'mobx'
import { popups, showToast } from '../common/popups/toast'
import { openLogin } from '../navigation/requireSignIn'
import { pageStack } from '../navigation/stack'
import { onSessionExpired } from '../net/expiredLogin'
import { session } from '../store/session'

/**
 * The login page lies over what was open when a login has expired, and what was open goes on afterwards. Only
 * where another account signs in is it nothing of theirs: the main screen alone stays.
 */
export function askForNewLogins() {
  onSessionExpired(async () => {
    // The main screen takes the place of whatever opens during the start.
    await when(() => pageStack.path !== '/')
    showToast('登录状态已失效，请重新登录')
    await popups.restBusyDuring(openLogin)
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

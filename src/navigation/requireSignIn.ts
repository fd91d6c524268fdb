import { showToast } from '../common/popups/toast'
import { session } from '../store/session'
import { pushRoute } from './stack'

let loginOpen: Promise<unknown> | undefined

/** One login page lies over what is open, however many ask for it; resolves when it has closed. */
export function openLogin(): Promise<unknown> {
  loginOpen ??= pushRoute('/login').finally(() => {
    loginOpen = undefined
  })
  return loginOpen
}

/**
 * The gate before whatever needs a login: passes a signed-in user, else opens the login page and says how
 * that ended. `quiet` leaves out the toast where the page speaks for itself.
 */
export async function requireSignIn({ quiet = false } = {}): Promise<boolean> {
  if (session.signedIn) return true
  if (!quiet) showToast('请先登录')
  await openLogin()
  return session.signedIn
}

import type { PageLife } from '../common/PageLife'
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

interface Asking {
  quiet?: boolean
  life?: PageLife
}

/**
 * The gate before whatever needs a login: passes a signed-in user, else opens the login page and says how
 * that ended. `quiet` leaves out the toast where the page speaks for itself. What belongs to a page ends with its
 * `life`: nothing that was written there goes out in the name of another account that signs in.
 */
export async function requireSignIn({ quiet = false, life }: Asking = {}): Promise<boolean> {
  if (session.signedIn) return true
  if (!quiet) showToast('请先登录')
  await openLogin()
  return session.signedIn && life?.open !== false
}

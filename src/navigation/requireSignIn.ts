import type { PageLife } from '../common/PageLife'
import { showToast } from '../common/popups/toast'
import { session } from '../store/session'
import { pushRoute } from './stack'

let loginOpen: Promise<unknown> | undefined

/** Opens one login page, however many callers ask for it; resolves when it has closed. */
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
 * For everything that needs a login: gives whether the user is signed in, after the login page if need be. `quiet`
 * leaves out the toast. With the `life` of a page, the answer is no if that page has closed meanwhile: what was written
 * there must not be sent in the name of another account that signs in.
 */
export async function requireSignIn({ quiet = false, life }: Asking = {}): Promise<boolean> {
  if (session.signedIn) return true
  if (!quiet) showToast('请先登录')
  await openLogin()
  return session.signedIn && life?.open !== false
}

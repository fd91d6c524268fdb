import { logWarning } from '../platform/log'
import { beGuest } from '../store/recordOwner'
import { session } from '../store/session'

let askForLogin = async (_isSignedOut: boolean): Promise<unknown> =>
  logWarning('登录已失效，但没有登录页可去')

/**
 * The app says here how to ask for a new login; `ask` ends when the user has signed in or turned back. It hears whether
 * the login was ended on purpose.
 */
export function onSessionExpired(ask: (isSignedOut: boolean) => Promise<unknown>) {
  askForLogin = ask
}

let asking: Promise<unknown> | undefined

/**
 * Ends the refused login and waits until the user has answered. However many calls were refused, that happens
 * once, and a login that was made since stays as it is.
 */
export async function renewLogin(refusedToken: string, isSignedOut: boolean) {
  // What a guest asks, such as for a code to sign in with, must not wait for the end of that very login.
  if (refusedToken === '') return
  if (refusedToken === session.token) asking = endLogin(isSignedOut).finally(() => (asking = undefined))
  await asking
}

async function endLogin(isSignedOut: boolean) {
  // Before the login ends, which by itself would leave all in sight.
  if (isSignedOut) beGuest({ signedOut: true })
  await session.logout()
  await askForLogin(isSignedOut)
}

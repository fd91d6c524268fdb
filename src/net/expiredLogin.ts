import { logWarning } from '../platform/log'
import { session } from '../store/session'

let askForLogin = async (): Promise<unknown> => logWarning('登录已失效，但没有登录页可去')

/** The app says here how to ask for a new login; `ask` ends when the user has signed in or turned back. */
export function onSessionExpired(ask: () => Promise<unknown>) {
  askForLogin = ask
}

let asking: Promise<unknown> | undefined

/**
 * Ends the refused login and waits until the user has answered. However many calls were refused, that happens
 * once, and a login that was made since stays as it is.
 */
export async function renewLogin(refusedToken: string) {
  // What a guest asks, such as for a code to sign in with, must not wait for the end of that very login.
  if (refusedToken === '') return
  if (refusedToken === session.token) asking = endLogin().finally(() => (asking = undefined))
  await asking
}

async function endLogin() {
  await session.logout()
  await askForLogin()
}

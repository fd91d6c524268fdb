/*
 * Ends the login on this phone first, then tells the server without waiting.
 */
import { beGuest } from '../store/recordOwner'
import { session } from '../store/session'
import { endLogin } from './api'

export async function signOut() {
  // Read before `logout`, as `endLogin` needs it afterwards.
  const { token } = session
  beGuest({ signedOut: true })
  await session.logout()
  void endLogin(token)
}

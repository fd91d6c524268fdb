import { closePagesElsewhere } from '../navigation/stack'
import { beGuest } from '../store/recordOwner'
import { session } from '../store/session'
import { endLogin } from './api'

/** Unlike a login that has expired, this leaves no page of the user's open in any window. */
export async function signOut() {
  const { token } = session
  beGuest({ signedOut: true })
  await session.logout()
  closePagesElsewhere()
  void endLogin(token)
}

import { closePagesElsewhere } from '../navigation/stack'
import { session } from '../store/session'

/** Unlike a login that has expired, this leaves no page of the user's open in any window. */
export async function signOut() {
  await session.logout()
  closePagesElsewhere()
}

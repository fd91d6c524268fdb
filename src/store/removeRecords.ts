import { leaveRecordsOf, ownerOf, recordsAreGone } from './recordOwner'
import { removeRowsOf } from './recordRows'

/**
 * For an account that is gone for good, and with it all that it had on this phone. What a guest has made there must have
 * been moved before.
 */
export async function removeRecordsOf(userId: string) {
  leaveRecordsOf(userId)
  await removeRowsOf(ownerOf(userId))
  recordsAreGone(userId)
}

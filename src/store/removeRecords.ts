import { leaveRecords, recordOwner } from './recordOwner'
import { removeRowsOf } from './recordRows'

/** For an account that is gone for good, and with it all that it had on this phone. */
export async function removeRecords() {
  const owner = recordOwner()
  leaveRecords()
  await removeRowsOf(owner)
}

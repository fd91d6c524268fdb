import { anyRecord, type LooseRecord, wholeNumber } from '../../base/readers'
import { recordOwner } from '../../store/recordOwner'
import { moveRows, rowsOfOwner } from '../../store/recordRows'
import { syncNotes } from '../../sync/syncNotes'

/** All that an account has on this phone becomes that of whoever is signed in. */
export async function takeOver(owner: string) {
  const rows = await rowsOfOwner(owner)
  // What the phone noted of its exchanges with the server says nothing of another account.
  const taken = rows.filter(({ list }) => list !== syncNotes.name)
  await moveRows(owner, recordOwner(), taken, (row, there) =>
    there === undefined || changedAt(row) > changedAt(there) ? asUnsent(row) : there,
  )
}

const recordIn = (row: unknown): LooseRecord => anyRecord(anyRecord(row)?.record) ?? {}

const changedAt = (row: unknown) => wholeNumber(recordIn(row).updatedAt) ?? 0

/** A record that travels between the phones, as no server knows it; all others as they are. */
function asUnsent(row: unknown): unknown {
  const record = recordIn(row)
  const syncMeta = anyRecord(record.syncMeta)
  if (!syncMeta) return row
  const unsent = { ...syncMeta, syncState: 'pending', baseVersion: undefined }
  return { ...anyRecord(row), record: { ...record, remoteId: undefined, syncMeta: unsent } }
}

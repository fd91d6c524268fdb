import { anyRecord } from '../../base/readers'
import { recordOwner } from '../../store/recordOwner'
import { changedAt, moveRows, recordIn, rowsOfOwner } from '../../store/recordRows'
import { syncNotes } from '../../sync/syncNotes'

/** All that an account has on this phone becomes that of whoever is signed in. */
export async function takeOver(owner: string) {
  const to = recordOwner()
  const rows = await rowsOfOwner(owner)
  // What the phone noted of its exchanges with the server says nothing of another account.
  const taken = rows.filter(({ list }) => list !== syncNotes.name)
  await moveRows(
    owner,
    taken.map(row => ({ ...row, to: { owner: to, list: row.list } })),
    (row, there) => (there === undefined || changedAt(row) > changedAt(there) ? asUnsent(row) : there),
  )
}

/** A record that travels between the phones, as no server knows it; all others as they are. */
function asUnsent(row: unknown): unknown {
  const record = recordIn(row)
  const syncMeta = anyRecord(record.syncMeta)
  if (!syncMeta) return row
  const unsent = { ...syncMeta, syncState: 'pending', baseVersion: undefined }
  return { ...anyRecord(row), record: { ...record, remoteId: undefined, syncMeta: unsent } }
}

import { anyRecord, type LooseRecord, listOf, text } from '../../base/readers'
import { referenceTo } from '../../media/picture'
import { waitingPhotos } from '../../media/uploads/waitingPhotos'
import { photosField, type SyncKind, syncKinds } from '../../shared/syncKinds'
import { recordOwner } from '../../store/recordOwner'
import { changedAt, moveRows, recordIn, recordsOfOwner, rowsOfOwner } from '../../store/recordRows'
import { syncNotes } from '../../sync/syncNotes'

/** All that an account has on this phone becomes that of whoever is signed in. */
export async function takeOver(owner: string) {
  const to = recordOwner()
  const rows = await rowsOfOwner(owner)
  const references = await referencesOf(owner)
  // What the phone noted of its exchanges with the server says nothing of another account.
  const taken = rows.filter(({ list }) => list !== syncNotes.name)
  await moveRows(
    owner,
    taken.map(row => ({ ...row, to: { owner: to, list: row.list } })),
    (row, there) =>
      there === undefined || changedAt(row) > changedAt(there) ? asUnsent(row, references) : there,
  )
}

/** By which the phone still knows photos that have gone up, by their addresses. Those go with the account. */
async function referencesOf(owner: string): Promise<ReadonlyMap<string, string>> {
  const photos = (await recordsOfOwner(owner)).filter(({ list }) => list === waitingPhotos.name)
  return new Map(
    photos.flatMap(({ id, row }) => {
      const address = text(anyRecord(recordIn(row).sent)?.as)
      return address ? [[address, referenceTo(String(id))]] : []
    }),
  )
}

const photoFields = (Object.keys(syncKinds) as SyncKind[]).flatMap(kind => photosField(kind) ?? [])

/** A photo, or a record that travels between the phones, as no server knows it; all others as they are. */
function asUnsent(row: unknown, references: ReadonlyMap<string, string>): unknown {
  const record = recordIn(row)
  if (record.sent) return written(row, { sent: undefined, address: undefined })
  const syncMeta = anyRecord(record.syncMeta)
  if (!syncMeta) return row
  const photos = photoFields.flatMap(field => {
    const shown = listOf(text)(record[field])
    return shown ? [[field, shown.map(photo => references.get(photo) ?? photo)]] : []
  })
  return written(row, {
    ...Object.fromEntries(photos),
    remoteId: undefined,
    syncMeta: { ...syncMeta, syncState: 'pending', baseVersion: undefined },
  })
}

const written = (row: unknown, changes: LooseRecord) => ({
  ...anyRecord(row),
  record: { ...recordIn(row), ...changes },
})

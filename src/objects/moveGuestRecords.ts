import { inTurn } from '../base/inTurn'
import { anyRecord, text } from '../base/readers'
import { showToastNext } from '../common/popups/toast'
import { waitingPhotos } from '../media/uploads/waitingPhotos'
import { syncKinds } from '../shared/syncKinds'
import { isDefaultFolder, mapFolders } from '../store/folderStore'
import { readPlaced } from '../store/OwnedRecords'
import { guestNow, type HandOver, handOverIsDone, handOvers, withoutGuest } from '../store/recordOwner'
import {
  changedAt,
  moveRows,
  type OwnRecord,
  type OwnRow,
  recordIn,
  recordsOfOwner,
  rowsOfOwner,
} from '../store/recordRows'
import { syncNotes } from '../sync/syncNotes'
import { syncHandlers } from './sync/syncHandlers'

const next = inTurn()

/**
 * Moves what was made while nobody was signed in to whoever signed in next. Until then it lies among the records of
 * the account before.
 */
export const moveGuestRecords = () =>
  next(async () => {
    for (const handOver of handOvers()) {
      const count = await move(handOver)
      handOverIsDone(handOver)
      if (count > 0 && guestNow() === undefined)
        void showToastNext(`未登录时保存的${count}项内容，现在归这个账号`)
    }
  })

/** Gives how many things the user will find with the other account. */
async function move(handOver: HandOver): Promise<number> {
  const { owner, to } = handOver
  const records = await recordsOfOwner(owner)
  const [photos, others] = parted(records, ({ list }) => list === waitingPhotos.name)
  const [made, staying] = parted(others, each => isMadeIn(handOver, each))
  const ids = new Set(staying.filter(isThing).map(({ id }) => id))
  // A form that changes a record of the account before stays with it.
  const isAboutStaying = ({ id, row }: OwnRecord) => ids.has(text(recordIn(row).editedId) ?? id)
  const heirs = new Map(made.map(each => [nameOf(each), isAboutStaying(each) ? owner : to]))
  const photosToo = photos.filter(photo => {
    const { kind, recordId } = recordIn(photo.row)
    return heirs.has(String(recordId)) && (String(kind) in syncKinds || isMadeIn(handOver, photo))
  })
  for (const photo of photosToo) heirs.set(nameOf(photo), heirs.get(String(recordIn(photo.row).recordId))!)

  const moved = new Set([...made, ...photosToo].map(keyOf))
  const known = new Set(records.map(keyOf))
  // The parts of a record lie in lists of their own.
  const rows = (await rowsOfOwner(owner)).filter(each =>
    known.has(keyOf(each)) ? moved.has(keyOf(each)) : heirs.has(nameOf(each)),
  )
  const moves = rows.map(row => ({
    ...row,
    to: { owner: heirs.get(nameOf(row))!, list: withoutGuest(row.list) },
  }))
  await moveRows(
    owner,
    moves.filter(({ list, to }) => to.owner !== owner || to.list !== list || list === waitingPhotos.name),
    (row, there) => (there === undefined || changedAt(row) >= changedAt(there) ? asUsers(row) : there),
  )
  return owner === to ? 0 : made.filter(each => isThing(each) && recordIn(each.row).deletedAt == null).length
}

/** What the user finds in his folders, not a form. */
const isThing = ({ list }: OwnRow) => syncHandlers.some(each => each.list.name === list)

const keyOf = ({ list, id }: OwnRow) => `${list} ${id}`

/** By which its photos and parts know it: forms of a guest may have the same ids as those of an account. */
const nameOf = ({ list, id }: OwnRow) => `${id}${list.slice(withoutGuest(list).length)}`

/** What a server knows is somebody's: its answer may have come when he had just signed out. */
function isMadeIn({ since }: HandOver, { list, id, row }: OwnRecord): boolean {
  const { remoteId, syncMeta } = recordIn(row)
  const { baseVersion, syncState } = anyRecord(syncMeta) ?? {}
  const isKnown = remoteId != null || baseVersion != null || syncState === 'synced'
  if (isKnown || list === syncNotes.name) return false
  if (list === mapFolders.name && isDefaultFolder(String(id))) return false
  return readPlaced(row)?.guest === since
}

/** A photo then belongs to a form of the user's own. */
function asUsers(row: unknown): unknown {
  const record = recordIn(row)
  const { recordId } = record
  return typeof recordId === 'string'
    ? { ...anyRecord(row), record: { ...record, recordId: withoutGuest(recordId) } }
    : row
}

function parted<T>(all: readonly T[], isFirst: (each: T) => boolean): [T[], T[]] {
  return [all.filter(isFirst), all.filter(each => !isFirst(each))]
}

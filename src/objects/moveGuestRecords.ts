import { inTurn } from '../base/inTurn'
import { anyRecord } from '../base/readers'
import { showToastNext } from '../common/popups/toast'
import { waitingPhotos } from '../media/uploads/waitingPhotos'
import { isDefaultFolder, mapFolders } from '../store/folderStore'
import { readPlaced } from '../store/OwnedRecords'
import { guestNow, type HandOver, handOverIsDone, handOvers } from '../store/recordOwner'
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

/** Moves what was made while nobody was signed in to whoever signed in next. */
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
  const isPhoto = ({ list }: OwnRow) => list === waitingPhotos.name
  const made = records.filter(each => !isPhoto(each) && isMadeIn(handOver, each))
  const ids = new Set(made.map(({ id }) => String(id)))
  // A photo goes with the record that shows it.
  const photos = records.filter(each => isPhoto(each) && ids.has(String(recordIn(each.row).recordId)))
  const moved = new Set([...made, ...photos].map(keyOf))
  const movedIds = new Set([...made, ...photos].map(({ id }) => id))
  const known = new Set(records.map(keyOf))
  // The parts of a record lie in lists of their own.
  const rows = (await rowsOfOwner(owner)).filter(each =>
    known.has(keyOf(each)) ? moved.has(keyOf(each)) : movedIds.has(each.id),
  )
  await moveRows(
    owner,
    rows.map(row => ({ ...row, to: { owner: to, list: row.list } })),
    (row, there) => (there === undefined || changedAt(row) >= changedAt(there) ? row : there),
  )
  return made.filter(each => isThing(each) && recordIn(each.row).deletedAt == null).length
}

/** What the user finds in his folders, not a form. */
const isThing = ({ list }: OwnRow) => syncHandlers.some(each => each.list.name === list)

const keyOf = ({ list, id }: OwnRow) => `${list} ${id}`

/** What a server knows is somebody's: its answer may have come when his login had just ended. */
function isMadeIn({ since }: HandOver, { list, id, row }: OwnRecord): boolean {
  const { remoteId, syncMeta } = recordIn(row)
  const { baseVersion, syncState } = anyRecord(syncMeta) ?? {}
  const isKnown = remoteId != null || baseVersion != null || syncState === 'synced'
  if (isKnown || list === syncNotes.name) return false
  if (list === mapFolders.name && isDefaultFolder(String(id))) return false
  return readPlaced(row)?.guest === since
}

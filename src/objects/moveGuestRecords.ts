import { files, waitingPhotos } from '../media/uploads/waitingPhotos'
import type { RecordList } from '../store/RecordList'
import { type HandOver, handOverIsDone, handOvers } from '../store/recordOwner'
import { moveRows } from '../store/recordRows'
import type { SyncedKind } from '../sync/SyncedKind'
import { syncHandlers } from './sync/syncHandlers'

/**
 * Moves what was made while nobody was signed in to whoever signed in next. Until then it lies among the records of
 * the account before.
 */
export async function moveGuestRecords() {
  for (const handOver of handOvers()) {
    const rows = await Promise.all(syncHandlers.map(kind => rowsIn(handOver, kind)))
    await moveRows(handOver.owner, handOver.to, rows.flat())
    handOverIsDone(handOver)
  }
}

/** The rows of a kind that are to be moved, with their photos and parts. */
async function rowsIn(handOver: HandOver, { kind, list, partsName, everyPhoneHas }: SyncedKind) {
  const made = (await allOf(handOver, list)).filter(
    ({ id, createdAt }) => createdAt >= handOver.since && createdAt < handOver.until && !everyPhoneHas?.(id),
  )
  const ids = new Set(made.map(({ id }) => id))
  const photos = (await allOf(handOver, waitingPhotos))
    .filter(photo => photo.kind === kind && ids.has(photo.recordId))
    .map(({ id }) => id)
  return [
    ...rowsOf(list.name, ids),
    ...(partsName ? rowsOf(partsName, ids) : []),
    ...rowsOf(waitingPhotos.name, photos),
    ...rowsOf(files.name, photos),
  ]
}

const rowsOf = (list: string, ids: Iterable<string>) => Array.from(ids, id => ({ list, id }))

async function allOf<T extends object>({ owner }: HandOver, list: RecordList<T>): Promise<readonly T[]> {
  const own = list.of(owner)
  await own.load()
  return own.known.items
}

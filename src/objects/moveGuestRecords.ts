import { showToastNext } from '../common/popups/toast'
import { files, waitingPhotos } from '../media/uploads/waitingPhotos'
import type { RecordList } from '../store/RecordList'
import { type HandOver, handOverIsDone, handOvers } from '../store/recordOwner'
import { moveRows } from '../store/recordRows'
import type { SyncedRecord } from '../store/SyncedList'
import type { SyncedKind } from '../sync/SyncedKind'
import { syncHandlers } from './sync/syncHandlers'

/**
 * Moves what was made while nobody was signed in to whoever signed in next. Until then it lies among the records of
 * the account before.
 */
export async function moveGuestRecords() {
  for (const handOver of handOvers()) {
    const made = await Promise.all(syncHandlers.map(kind => madeIn(handOver, kind)))
    const rows = await Promise.all(syncHandlers.map((kind, index) => rowsOfAll(handOver, kind, made[index]!)))
    await moveRows(handOver.owner, handOver.to, rows.flat())
    handOverIsDone(handOver)
    const things = made.flat().filter(({ deletedAt }) => deletedAt === undefined)
    if (things.length > 0) void showToastNext(`未登录时保存的${things.length}项内容，现在归这个账号`)
  }
}

/** What the server knows is somebody's, whenever a clock says that it was made. */
async function madeIn(handOver: HandOver, { list, everyPhoneHas }: SyncedKind) {
  const { since, until } = handOver
  return (await allOf(handOver, list)).filter(
    ({ id, createdAt, remoteId, syncMeta }) =>
      createdAt >= since &&
      createdAt < until &&
      remoteId === undefined &&
      syncMeta.baseVersion === undefined &&
      !everyPhoneHas?.(id),
  )
}

/** The rows of these records, with their photos and parts. */
async function rowsOfAll(handOver: HandOver, { kind, list, partsName }: SyncedKind, made: SyncedRecord[]) {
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

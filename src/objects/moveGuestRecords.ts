import { files, waitingPhotos } from '../media/uploads/waitingPhotos'
import { isDefaultFolder, mapFolders } from '../store/folderStore'
import type { RecordList } from '../store/RecordList'
import { formerGuest, type Guest, guestIsDone, recordOwner } from '../store/recordOwner'
import { moveRows } from '../store/recordRows'
import { trackPoints, trackSessions } from '../tracks/trackStore'
import { mapObjects } from './mapObjectStore'

/**
 * What somebody has made here before he signed in goes along with him, though until then it lay among the things
 * of the account before.
 */
export async function moveGuestRecords() {
  const guest = formerGuest()
  if (!guest) return
  const owner = recordOwner()
  const [objects, tracks, folders] = await Promise.all([
    madeBy(guest, mapObjects),
    madeBy(guest, trackSessions),
    madeBy(guest, mapFolders),
  ])
  const photos = (await allOf(guest, waitingPhotos)).flatMap(({ id, kind, recordId }) =>
    kind === mapObjects.kind && objects.includes(recordId) ? id : [],
  )
  const rows = (list: { name: string }, ids: string[]) => ids.map(id => ({ list: list.name, id }))
  await moveRows(guest.owner, owner, [
    ...rows(mapObjects, objects),
    ...rows(waitingPhotos, photos),
    ...rows(files, photos),
    ...rows(trackSessions, tracks),
    ...rows(trackPoints, tracks),
    ...rows(
      mapFolders,
      folders.filter(id => !isDefaultFolder(id)),
    ),
  ])
  guestIsDone(guest)
}

async function allOf<T extends object>({ owner }: Guest, list: RecordList<T>): Promise<readonly T[]> {
  const own = list.of(owner)
  await own.load()
  return own.known.items
}

const madeBy = async (guest: Guest, list: RecordList<{ id: string; createdAt: number }>) =>
  (await allOf(guest, list)).filter(({ createdAt }) => createdAt >= guest.since).map(({ id }) => id)

import { listFolders, mapFolders } from '../../store/folderStore'
import type { SyncRun } from '../../sync/SyncRun'
import { listTracks } from '../../tracks/trackStore'
import { mapObjects } from '../mapObjectStore'

/** Brings a folder back that one phone deleted while another put something into it, and the folders above it. */
export function keepNeededFolders(run: SyncRun): Promise<void> {
  const needed = new Set<string>()
  const need = (id: string | undefined) => {
    if (id === undefined || needed.has(id)) return
    needed.add(id)
    need(mapFolders.get(id)?.parentFolderId)
  }
  for (const { folderId } of [...mapObjects.live, ...listTracks()]) need(folderId)
  for (const { parentFolderId } of listFolders()) need(parentFolderId)
  return run.write(write => {
    for (const id of needed) mapFolders.bringBack(write, id)
  })
}

import { listFolders, mapFolders } from '../../store/folderStore'
import { pullChanges } from '../../sync/pullChanges'
import type { SyncRun } from '../../sync/SyncRun'
import { listTracks } from '../../tracks/trackStore'
import { mapObjects } from '../mapObjectStore'
import { syncHandlers } from './syncHandlers'

export async function takeOverChanges(run: SyncRun): Promise<void> {
  await pullChanges(run, syncHandlers)
  await run.write(write => {
    for (const id of neededFolders()) mapFolders.bringBack(write, id)
  })
}

/** One phone may have deleted a folder while another put something into it. Those above it are needed, too. */
function neededFolders(): Set<string> {
  const needed = new Set<string>()
  const need = (id: string | undefined) => {
    if (id === undefined || needed.has(id)) return
    needed.add(id)
    need(mapFolders.get(id)?.parentFolderId)
  }
  for (const { folderId } of [...mapObjects.live, ...listTracks()]) need(folderId)
  for (const { parentFolderId } of listFolders()) need(parentFolderId)
  return needed
}

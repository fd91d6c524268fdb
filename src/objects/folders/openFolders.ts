import { showToast } from '../../common/popups/toast'
import { push } from '../../navigation/stack'
import { isDefaultFolder, mapFolders } from '../../store/folderStore'
import { mapObjects } from '../mapObjectStore'
import { folderBrowserPage, type OwnKind } from '../pages'
import { showObjectOnMap } from '../showOnMap'
import { isRecordedHere } from '../tracks/trackSession'
import { trackSessions } from '../tracks/trackStore'

/** Opens the folder browser, and shows on the home map what the user picks there. */
export async function openFolders(kind?: OwnKind) {
  const opened = Date.now()
  const picked = await push(folderBrowserPage, { kind })
  if (hasChangedSince(opened)) showToast('文件夹更新成功')
  if (picked) showObjectOnMap(picked)
}

/** Without what changes by itself: default folders that a page has just made, and the track that is being recorded. */
function hasChangedSince(time: number): boolean {
  const folders = mapFolders.items.filter(
    ({ id, createdAt, updatedAt }) => !(isDefaultFolder(id) && createdAt === updatedAt),
  )
  const tracks = trackSessions.items.filter(track => !isRecordedHere(track))
  return [...folders, ...mapObjects.items, ...tracks].some(({ updatedAt }) => updatedAt >= time)
}

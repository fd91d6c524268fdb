import { showToast } from '../../common/popups/toast'
import { push } from '../../navigation/stack'
import { isDefaultFolder, mapFolders } from '../../store/folderStore'
import { mapObjects } from '../mapObjectStore'
import { folderBrowserPage, type OwnKind } from '../pages'
import { showObjectOnMap } from '../showOnMap'

/** What the user picks there is shown on the home map. */
export async function openFolders(kind?: OwnKind) {
  const opened = Date.now()
  const picked = await push(folderBrowserPage, { kind })
  if (changedSince(opened)) showToast('文件夹更新成功')
  if (picked) showObjectOnMap(picked)
}

/** Default folders that the page itself has just made do not count. */
const changedSince = (time: number) =>
  mapObjects.items.some(({ updatedAt }) => updatedAt >= time) ||
  mapFolders.items.some(
    ({ id, createdAt, updatedAt }) => updatedAt >= time && !(isDefaultFolder(id) && createdAt === updatedAt),
  )

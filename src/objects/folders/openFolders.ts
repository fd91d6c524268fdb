import { showToast } from '../../common/overlays/toast'
import { push } from '../../navigation/stack'
import { ensureDefaultFolders, mapFolders } from '../folderStore'
import { mapObjects } from '../mapObjectStore'
import { folderBrowserPage, type OwnKind } from '../pages'
import { showObjectOnMap } from '../showOnMap'

/** What the user picks there is shown on the home map. */
export async function openFolders(kind?: OwnKind) {
  // The page itself says when they can't be made.
  await ensureDefaultFolders().catch(() => undefined)
  const before = [mapFolders.items, mapObjects.items]
  const wasLoaded = mapObjects.loaded
  const picked = await push(folderBrowserPage, { kind })
  const changed = before[0] !== mapFolders.items || before[1] !== mapObjects.items
  if (changed && wasLoaded) showToast('文件夹更新成功')
  if (picked) showObjectOnMap(picked)
}

import { compareStructural } from 'mobx'
import { showToast } from '../../common/popups/toast'
import { push } from '../../navigation/stack'
import { isDefaultFolder, listFolders, mapFolders } from '../../store/folderStore'
import { isRecordedHere } from '../../tracks/trackSession'
import { listTracks, trackSessions } from '../../tracks/trackStore'
import { mapObjects } from '../mapObjectStore'
import { folderBrowserPage, type OwnKind } from '../pages'
import { showObjectOnMap } from '../showOnMap'

/** Opens the folder browser, and shows on the home map what the user picks there. */
export async function openFolders(kind?: OwnKind) {
  const before = whatIsFiled()
  const picked = await push(folderBrowserPage, { kind })
  if (differs(await before, await whatIsFiled())) showToast('文件夹更新成功')
  if (picked) showObjectOnMap(picked)
}

interface Filed {
  id: string
  updatedAt: number
}

/** Without what changes by itself: default folders that a page has just made, and the track that is being recorded. */
async function whatIsFiled(): Promise<Map<string, Filed>> {
  await Promise.all([mapObjects, trackSessions, mapFolders].map(list => list.load()))
  const folders = listFolders().filter(
    ({ id, createdAt, updatedAt }) => !(isDefaultFolder(id) && createdAt === updatedAt),
  )
  const tracks = listTracks().filter(track => !isRecordedHere(track))
  return new Map([...folders, ...mapObjects.live, ...tracks].map(each => [each.id, each]))
}

const differs = (before: Map<string, Filed>, after: Map<string, Filed>) =>
  before.size !== after.size ||
  [...after].some(([id, now]) => {
    const then = before.get(id)
    return !then || (then.updatedAt !== now.updatedAt && !compareStructural(contentOf(then), contentOf(now)))
  })

/** Without the notes that a backup makes in each record. */
const contentOf = (filed: Filed) => ({ ...filed, updatedAt: 0, remoteId: '', syncMeta: undefined })

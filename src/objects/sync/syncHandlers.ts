import { isDefaultFolder, mapFolders } from '../../store/folderStore'
import { SyncedList } from '../../store/SyncedList'
import type { SyncKind } from '../../store/syncKinds'
import { newestWins } from '../../sync/newestWins'
import type { SyncedKind } from '../../sync/SyncedKind'
import { syncedTracks } from '../../tracks/sync/syncedTracks'
import { mapTags } from '../tagStore'
import { syncedObjects } from './syncedObjects'

export const syncedFolders = newestWins('map_folder', mapFolders, {
  otherwise: { name: '未命名文件夹' },
  everyPhoneHas: isDefaultFolder,
})

/** All that travels between the user's phones, in the order in which it is sent. */
const byKind: { [Kind in SyncKind]: SyncedKind<Kind> } = {
  map_object: syncedObjects,
  map_folder: syncedFolders,
  map_tag: newestWins('map_tag', mapTags, { otherwise: { name: '未命名标签' } }),
  track_session: syncedTracks,
}

export const syncHandlers: readonly SyncedKind[] = Object.values(byKind)

/** Of these, what the user has made himself. Folders and tags only sort it. */
export const ownLists = syncHandlers.flatMap(({ list }) => (list instanceof SyncedList ? [list] : []))

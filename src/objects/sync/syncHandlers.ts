import { isPlain, type SyncKind } from '../../shared/syncKinds'
import { isDefaultFolder, mapFolders } from '../../store/folderStore'
import { mergedByFields } from '../../sync/mergedByFields'
import type { SyncedKind } from '../../sync/SyncedKind'
import { mapTags } from '../tagStore'
import { syncedTracks } from '../tracks/syncedTracks'
import { syncedObjects } from './syncedObjects'

/** All that travels between the user's phones, in the order in which it is sent. */
const byKind: { [Kind in SyncKind]: SyncedKind<Kind> } = {
  map_object: syncedObjects,
  map_folder: mergedByFields(mapFolders, { everyPhoneHas: isDefaultFolder }),
  map_tag: mergedByFields(mapTags),
  track_session: syncedTracks,
}

export const syncHandlers: readonly SyncedKind[] = Object.values(byKind)

/** Of these, what the user has made himself. Folders and tags only sort it. */
export const ownLists = syncHandlers.flatMap(({ kind, list }) => (isPlain(kind) ? [] : list))

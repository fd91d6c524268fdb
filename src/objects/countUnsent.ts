import { mapFolders } from '../store/folderStore'
import { syncNotes } from '../sync/syncNotes'
import { ownLists, syncedFolders } from './sync/syncHandlers'

/** Until then `countUnsent` gives too few. */
export const loadOwnThings = () =>
  Promise.allSettled([...ownLists, mapFolders, syncNotes].map(list => list.load()))

/** How many of the user's own things are only on this phone, or have changed here since the last backup. */
export const countUnsent = () =>
  ownLists.flatMap(({ live }) => live).filter(({ syncMeta }) => syncMeta.syncState !== 'synced').length +
  syncedFolders.countUnsent()

import { ownLists } from './sync/syncHandlers'

/** How many of the user's own things are only on this phone, or have changed here since the last backup. */
export const countUnsent = () =>
  ownLists.flatMap(({ live }) => live).filter(({ syncMeta }) => syncMeta.syncState !== 'synced').length

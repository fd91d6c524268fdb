import { takeOverUnsent } from './sync/formerVersions'
import { syncHandlers } from './sync/syncHandlers'

/** Until then `countUnsent` gives too few. */
export async function loadOwnThings() {
  await Promise.allSettled(syncHandlers.map(({ list }) => list.load()))
  await takeOverUnsent().catch(() => undefined)
}

/** How many things are only on this phone as they are now, and how many that were deleted here the cloud still has. */
export function countUnsent(): { kept: number; deleted: number } {
  const unsent = syncHandlers
    .flatMap(({ list }) => list.items)
    .filter(({ syncMeta }) => syncMeta.syncState !== 'synced')
  const deleted = unsent.filter(({ deletedAt }) => deletedAt !== undefined)
  return {
    kept: unsent.length - deleted.length,
    deleted: deleted.filter(({ remoteId, syncMeta }) => remoteId ?? syncMeta.baseVersion).length,
  }
}

import { waitingPhotos } from '../media/uploads/waitingPhotos'
import { syncHandlers } from './sync/syncHandlers'
import { pointsIn, pointsThere } from './tracks/knownPoints'
import { trackSessions } from './tracks/trackStore'

/** Until then `countUnsent` gives too few. */
export const loadOwnThings = () => Promise.allSettled(syncHandlers.map(({ list }) => list.load()))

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

/** Megabytes, as points and photos usually are on their way. */
const point = 0.000_48
const photo = 0.8

/** About how much the next backup sends, such as "，约 35 MB"; a first one may be more than somebody has paid for. */
export function sizeOfUnsent(): string {
  const points = trackSessions.live
    .filter(({ syncMeta }) => syncMeta.syncState !== 'synced')
    .reduce((count, { id, pointCount }) => count + Math.max(0, pointCount - pointsIn(pointsThere(id))), 0)
  const photos = waitingPhotos.items.filter(({ kind }) => syncHandlers.some(each => each.kind === kind))
  const megabytes = points * point + photos.length * photo
  return megabytes < 1 ? '' : `，约 ${Math.round(megabytes)} MB`
}

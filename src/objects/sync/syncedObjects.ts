/*
 * Fits map objects into the general field-by-field merge. The hooks check attachments before
 * sending, match a cloud record to a local one, fill in what a received record lacks, and
 * recompute the placement after merging. `mergedByFields` calls them; the only store they read is
 * `mapObjects`.
 */
import { positionsIn } from '../../base/coordinates'
import { anyRecord, type LooseRecord, number, yesNo } from '../../base/readers'
import { mergedByFields } from '../../sync/mergedByFields'
import { type Drawn, placedAt } from '../mapObject'
import { mapObjects } from '../mapObjectStore'
import { warnOfOddAttachments } from './attachmentLog'

/** Own markers and measurements on their way between the phones. */
export const syncedObjects = mergedByFields(mapObjects, {
  *entries(_, own) {
    warnOfOddAttachments(own.operation)
    yield own
  },
  find(id, remoteId) {
    // A match by local id wins over one by `remoteId`. If both fail, the given id is used, or else
    // one built from the remote id; with neither id there is no result.
    const here = (id !== undefined && mapObjects.get(id)) || (remoteId && ofRemoteId(remoteId)) || undefined
    const found = here?.id ?? id ?? (remoteId && `remote_${remoteId}`)
    return found ? { id: found, here } : undefined
  },
  received: cloud => ({
    ...cloud,
    geometry: anyRecord(cloud.geometry) ?? pointAt(cloud),
    isPinned: yesNo(cloud.isPinned),
    isArchived: yesNo(cloud.isArchived),
  }),
  // Each phone may have moved a corner: middle and box are those of the shape that holds.
  merged: (_, merged) => {
    const geometry = merged.geometry as unknown as Drawn
    // A shape without positions has no middle to compute, so the merged values stay as they are.
    return positionsIn(geometry.coordinates).length > 0 ? { ...merged, ...placedAt(geometry) } : merged
  },
})

/**
 * GeoJSON puts longitude first: `centroidLat` 30 and `centroidLon` 120 become [120, 30]. A missing
 * number counts as 0.
 */
const pointAt = ({ centroidLat, centroidLon }: LooseRecord) => ({
  type: 'Point',
  coordinates: [number(centroidLon) ?? 0, number(centroidLat) ?? 0],
})

const ofRemoteId = (remoteId: string) => mapObjects.items.find(object => object.remoteId === remoteId)

import type { Point } from 'geojson'
import { anyRecord, number, yesNo } from '../../base/readers'
import { logWarning } from '../../platform/log'
import { mergedByFields } from '../../sync/mergedByFields'
import { placedAt } from '../mapObject'
import { mapObjects } from '../mapObjectStore'
import { attachmentSummary, unsupportedAttachmentRefs } from './attachmentRefs'

/** Own markers and measurements on their way between the phones. */
export const syncedObjects = mergedByFields(mapObjects, {
  *entries({ id }, own) {
    const { operation } = own
    if (unsupportedAttachmentRefs(operation).length > 0)
      logWarning(
        `[MapSync][Attachment] unsupported_attachment_ref opId=${operation.opId} objectId=${id} ${attachmentSummary(operation)}`,
      )
    yield own
  },
  find(id, remoteId) {
    const here = (id !== undefined && mapObjects.get(id)) || (remoteId && ofRemoteId(remoteId)) || undefined
    const found = here?.id ?? id ?? (remoteId && `remote_${remoteId}`)
    return found ? { id: found, here } : undefined
  },
  received(cloud, payload) {
    const geometry = anyRecord(cloud.geometry) ?? { type: 'Point', coordinates: [0, 0] }
    const saysWhere = anyRecord(payload.geometry) && number(payload.centroidLat) !== undefined
    return {
      ...cloud,
      ...(!saysWhere && placedAt(geometry as unknown as Point)),
      isPinned: yesNo(cloud.isPinned),
      isArchived: yesNo(cloud.isArchived),
    }
  },
})

const ofRemoteId = (remoteId: string) => mapObjects.items.find(object => object.remoteId === remoteId)

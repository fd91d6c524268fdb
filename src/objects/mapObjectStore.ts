import { SyncedList } from '../store/SyncedList'
import { editedFields } from '../store/syncMeta'
import { mapObjectForm } from './mapObject'

/** The user's own markers and measurements, deleted ones included until the server has known of it for long. */
export const mapObjects = new SyncedList('map_object', {
  name: 'mapObjectsV1',
  ...mapObjectForm,
  opType({ deletedAt, syncMeta: { baseVersion, dirtyFields } }) {
    if (deletedAt !== undefined) return 'delete'
    // Of a "move" the server may read only the folder, and would miss what else has changed.
    const isMoved = editedFields(dirtyFields).join() === 'folderId'
    return isMoved && baseVersion !== undefined ? 'move' : 'upsert'
  },
})

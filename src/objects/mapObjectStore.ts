import { yesNo } from '../base/readers'
import { preference } from '../store/preferences'
import { type Also, type Changes, type NewRecord, SyncedList } from '../store/SyncedList'
import { type MapObject, mapObjectForm } from './mapObject'

/** The user's own markers and measurements, deleted ones included until the server has known of it for long. */
export const mapObjects = new SyncedList('map_object', {
  name: 'mapObjectsV1',
  ...mapObjectForm,
  inParts: ['style', 'tagIds'],
  opType({ deletedAt, syncMeta: { baseVersion, dirtyFields } }) {
    if (deletedAt !== undefined) return 'delete'
    // Of a "move" the server may read only the folder, and would miss what else has changed.
    const others = dirtyFields.filter(field => field !== 'folderId' && field !== 'updatedAt')
    const moved = dirtyFields.includes('folderId') && others.length === 0
    return moved && baseVersion !== undefined ? 'move' : 'upsert'
  },
})

export const liveObjects = () => mapObjects.live

/** Missing when there is none, or no longer. */
export const findLiveObject = (id: string) => mapObjects.findLive(id)

const enabled = preference('mapObjectsFeatureEnabled', yesNo, true)
const rollback = preference('mapObjectsRollbackMode', yesNo, false)

/** Switched from outside, should own objects ever harm the map. */
export const mapObjectsOn = () => enabled.get() && !rollback.get()

export type NewMapObject = NewRecord<MapObject>
export type ObjectChanges = Changes<MapObject>

export const addMapObject = (object: NewMapObject, also?: Also) => mapObjects.add(object, also)

export const changeMapObject = (id: string, changes: ObjectChanges, also?: Also) =>
  mapObjects.change(id, changes, also)

export const moveMapObjects = (ids: readonly string[], folderId: string) =>
  mapObjects.changeAll(ids, { folderId })

export const deleteMapObjects = (ids: readonly string[]) => mapObjects.delete(...ids)

export const moveMapObject = (id: string, folderId: string) => moveMapObjects([id], folderId)
export const deleteMapObject = (id: string) => deleteMapObjects([id])

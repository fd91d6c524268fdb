import { compareStructural, computed } from 'mobx'
import { type LooseRecord, yesNo } from '../base/values'
import { preference } from '../store/preferences'
import { RecordList } from '../store/RecordList'
import { changedHere, isGoneForGood, type SyncMeta } from '../store/syncMeta'
import { type RecordWrite, writeRecords } from '../store/writeRecords'
import {
  newOperationId,
  type OperationType,
  operationsOf,
  putSyncOperation,
  syncOperations,
} from '../sync/operationQueue'
import { type MapObject, readMapObject, writeMapObject } from './mapObject'

/** The user's own markers and measurements, deleted ones included until the server has known of it for long. */
export const mapObjects = new RecordList<MapObject>('mapObjectsV1', {
  read: readMapObject,
  write: writeMapObject,
})

/** Looked through once after a change, not at each move of the map. */
const live = computed(() => mapObjects.items.filter(({ deletedAt }) => deletedAt === undefined))
export const liveObjects = (): readonly MapObject[] => live.get()

/** Missing when there is none, or no longer. */
export function findLiveObject(id: string): MapObject | undefined {
  const object = mapObjects.get(id)
  return object?.deletedAt === undefined ? object : undefined
}

const enabled = preference('mapObjectsFeatureEnabled', yesNo, true)
const rollback = preference('mapObjectsRollbackMode', yesNo, false)

/** Switched from outside, should own objects ever harm the map. */
export const mapObjectsOn = () => enabled.get() && !rollback.get()

type Described = Omit<MapObject, 'id' | 'createdAt' | 'updatedAt' | 'deletedAt' | 'syncMeta'>
export type NewMapObject = Pick<MapObject, 'id'> & Described
export type ObjectChanges = Partial<Described>

/** Whoever decides by the stored objects and by what waits for the server asks for this first. */
export const loadMapObjects = () => Promise.all([mapObjects.load(), syncOperations.load()])

/** What the phone keeps in the same step, or else nothing of it all, such as the photos of a marker. */
type Also = (write: RecordWrite) => void

/** Fails when the phone can't keep the object. */
export async function addMapObject(object: NewMapObject, also?: Also): Promise<MapObject> {
  await loadMapObjects()
  const now = Date.now()
  return inOneStep(
    write => putChange(write, { ...object, createdAt: now }, Object.keys(object), 'upsert'),
    also,
  )
}

/**
 * Changes these fields alone, so that nothing is lost that has changed meanwhile. Gives the object as it is now,
 * or nothing when it has gone. Fails when the phone can't keep the change.
 */
export async function saveWithPendingUpsert(
  id: string,
  changes: ObjectChanges,
  also?: Also,
): Promise<MapObject | undefined> {
  await loadMapObjects()
  return inOneStep(write => changeObject(write, id, changes), also)
}

/** The same as a part of a larger step. Objects and queue must have been loaded. */
export function changeObject(write: RecordWrite, id: string, changes: ObjectChanges): MapObject | undefined {
  const object = findLiveObject(id)
  if (!object) return undefined
  // A form hands over all that it shows. What is as before is no change that another phone's must give way to.
  const dirty = differentKeys(object, changes)
  const parts = differentKeys(object.style, changes.style ?? object.style).map(key => `style.${key}`)
  return putChange(write, { ...object, ...changes }, [...dirty, ...parts], 'upsert')
}

const differentKeys = (before: object, after: object): string[] => {
  const [old, changed] = [before as LooseRecord, after as LooseRecord]
  return Object.keys(changed).filter(key => !compareStructural(old[key], changed[key]))
}

/** Several are seen as one change, and kept together or not at all. Those that have gone are left out. */
export const moveMapObjects = (ids: readonly string[], folderId: string): Promise<void> =>
  changeTogether(ids, (write, object) => putChange(write, { ...object, folderId }, ['folderId'], 'move'))

export const deleteMapObjects = (ids: readonly string[]): Promise<void> =>
  changeTogether(ids, (write, object) =>
    putChange(write, { ...object, deletedAt: Date.now() }, ['deletedAt'], 'delete'),
  )

export const moveMapObject = (id: string, folderId: string) => moveMapObjects([id], folderId)
export const deleteMapObject = (id: string) => deleteMapObjects([id])

async function changeTogether(
  ids: readonly string[],
  change: (write: RecordWrite, object: MapObject) => unknown,
) {
  await loadMapObjects()
  await writeRecords(write => {
    for (const id of ids) {
      const object = findLiveObject(id)
      if (object) change(write, object)
    }
  })
}

async function inOneStep<T>(change: (write: RecordWrite) => T, also?: Also): Promise<T> {
  let changed!: T
  await writeRecords(write => {
    changed = change(write)
    if (changed) also?.(write)
  })
  return changed
}

/** Writes the object and queues it under one id, by which the server's answer finds what it is about. */
function putChange(
  write: RecordWrite,
  object: Omit<MapObject, 'updatedAt' | 'syncMeta'> & { syncMeta?: SyncMeta },
  changed: string[],
  opType: OperationType,
): MapObject {
  const opId = newOperationId(opType)
  const syncMeta = changedHere(object.syncMeta, opId, [...changed, 'updatedAt'])
  const stored: MapObject = { ...object, updatedAt: Date.now(), syncMeta }
  write.put(mapObjects, stored)
  putSyncOperation(write, { objectId: object.id, opType, opId })
  return stored
}

/** Gives how many objects have gone for good. */
export async function purgeDeletedMapObjects(now = Date.now()): Promise<number> {
  await loadMapObjects()
  const known = mapObjects.items.filter(object => isGoneForGood(object, now))
  await writeRecords(write => {
    for (const { id } of known) {
      write.remove(mapObjects, id)
      for (const { opId } of operationsOf(id)) write.remove(syncOperations, opId)
    }
  })
  return known.length
}

import { dayMs } from '../base/chinaTime'
import type { EditTimes } from '../base/editTimes'
import { photoPath } from '../base/photoPath'
import type { LooseRecord } from '../base/readers'
import { absoluteImageUrl } from '../common/imageUrl'
import { isOnPhone, referenceTo, waitingPhotoOf } from '../media/picture'
import { type WaitingPhoto, waitingPhotos } from '../media/uploads/waitingPhotos'
import { photosField, type SyncKind } from '../shared/syncKinds'
import type { SyncedList, SyncedRecord } from '../store/SyncedList'
import { newOperationId, withMeta } from '../store/syncMeta'
import type { RecordWrite } from '../store/writeRecords'

/** What the upload of photos needs to know of the records that show them. */
export interface RecordPhotos {
  isDue(photo: WaitingPhoto): boolean
  isForgotten(photo: WaitingPhoto): boolean
  enterAddress(write: RecordWrite, photo: WaitingPhoto, address: string): void
}

/** So long a server may have lost a photo: whoever loses one puts back a backup of the last days. */
const keptOnceSent = 30 * dayMs

/** By which its record knows a photo. */
const nameOf = ({ id, sent }: WaitingPhoto) => sent?.as ?? referenceTo(id)

/** With a deleted record its photos may have gone, also when the record comes back. */
const isKept = (reference: string) => waitingPhotos.get(waitingPhotoOf(reference) ?? '') !== undefined

/** False when the image host refuses the photo, or when it is lost. */
function mayGoUp(reference: string): boolean {
  const photo = waitingPhotos.get(waitingPhotoOf(reference) ?? '')
  return photo !== undefined && photo.refusal === undefined
}

/** The photos of a list's records. They are sent before their record, as other phones can't use its references. */
export function recordPhotos<T extends SyncedRecord, Kind extends SyncKind>(list: SyncedList<T, Kind>) {
  // A kind without photos has no such field.
  const field = photosField(list.kind) ?? ''
  const photosOf = (record?: T) => ((record as LooseRecord | undefined)?.[field] ?? []) as string[]
  const withPhotos = (photos: string[]) => ({ [field]: photos }) as Partial<T>
  const without = (isIt: (photo: string) => boolean, edits: EditTimes): EditTimes =>
    Object.fromEntries(
      Object.entries(edits).filter(
        ([name]) => !(name.startsWith(`${field}.`) && isIt(name.slice(field.length + 1))),
      ),
    )
  return {
    /** Whether the record has to wait for its photos; a deleted one doesn't. */
    areAwaited: (record: T) => record.deletedAt === undefined && photosOf(record).some(mayGoUp),

    /** As others can use it: with the photos that are up, by their whole addresses. */
    forOthers: (record: T): T =>
      photosOf(record).length === 0
        ? record
        : {
            ...record,
            ...withPhotos(
              photosOf(record)
                .filter(photo => !isOnPhone(photo))
                .map(absoluteImageUrl),
            ),
          },

    editsForOthers: (edits: EditTimes): EditTimes => without(isOnPhone, edits),

    /** Nobody else knows the reference of a photo that was here and has gone up or was taken off. */
    presentEdits(record: T): EditTimes {
      const present = record.deletedAt === undefined ? photosOf(record) : []
      return without(photo => isOnPhone(photo) && !present.includes(photo), record.syncMeta.edits)
    },

    /** The server's state of a record with the photos of `here` that are still on this phone. */
    withThoseOf(here: T | undefined, record: T): T {
      const own = photosOf(here).filter(photo => isKept(photo) && !photosOf(record).includes(photo))
      return own.length === 0 ? record : { ...record, ...withPhotos([...photosOf(record), ...own]) }
    },

    /** For a record that the server has without some of its photos: those are still to be sent. */
    withMissingUnsent(record: T): T {
      const areMissing = record.deletedAt === undefined && photosOf(record).some(isOnPhone)
      return areMissing ? withMeta(record, { syncState: 'failed' }) : record
    },

    /** Whether a record shows it that the image host doesn't have. */
    isDue: (photo: WaitingPhoto) =>
      !(photo.sent && photo.address) && photosOf(list.findLive(photo.recordId)).includes(nameOf(photo)),

    /**
     * A record whose deletion has not been sent may come back, as another phone may have changed it, and one that isn't
     * found may be of a newer version of the app.
     */
    isForgotten(photo: WaitingPhoto) {
      if (photo.sent && photo.sent.at < Date.now() - keptOnceSent) return true
      const record = list.get(photo.recordId)
      if (!record) return false
      const deleted = record.deletedAt !== undefined && record.syncMeta.syncState === 'synced'
      return deleted || !photosOf(record).includes(nameOf(photo))
    },

    /**
     * The record goes to the server with the address. Nobody has changed it by that: it keeps its date, and the photo
     * that of its adding.
     */
    enterAddress(write: RecordWrite, { id, recordId, sent }: WaitingPhoto, address: string) {
      // One that is deleted may come back, as another phone may have changed it.
      if (sent || !list.findLive(recordId)) return
      const [reference, path] = [referenceTo(id), photoPath(address)]
      write.update(list, recordId, record => {
        if (!photosOf(record).includes(reference)) return record
        const { edits, dirtyFields } = record.syncMeta
        const isIt = (photo: string) => photo === reference
        const added = edits[`${field}.${reference}`] ?? record.createdAt
        return withMeta(
          { ...record, ...withPhotos(photosOf(record).map(photo => (isIt(photo) ? path : photo))) },
          {
            syncState: 'pending',
            opId: newOperationId(list.opType(record)),
            dirtyFields: [
              ...dirtyFields.filter(name => name !== `${field}.${reference}`),
              `${field}.${path}`,
            ],
            edits: { ...without(isIt, edits), [`${field}.${path}`]: added },
          },
        )
      })
      write.update(waitingPhotos, id, photo => ({ ...photo, sent: { as: path, at: Date.now() } }))
    },

    /** The server was put back to an earlier state. It gives a photo that it gets again the same address. */
    countAsUnsent(write: RecordWrite) {
      for (const { id, kind } of waitingPhotos.items)
        if (kind === list.kind) write.update(waitingPhotos, id, photo => ({ ...photo, address: undefined }))
    },
  }
}

import { randomId } from '../../base/randomId'
import { optional, type Reader, record, text } from '../../base/values'
import { RecordList } from '../../store/RecordList'
import { RecordParts } from '../../store/RecordParts'
import type { RecordWrite } from '../../store/writeRecords'

/** A photo on its way to the image host, and who waits for its address. */
export interface WaitingPhoto {
  /** The same for every try, so that the image host keeps one picture. */
  id: string
  folder: string
  /** What kind of record or draft waits, and which one. */
  kind: string
  recordId: string
  /** Why the image host does not take it. Only another photo helps. */
  refusal?: string
}

/** The record or draft that waits for a photo's address, and the image host's folder for its kind. */
export type Owner = Pick<WaitingPhoto, 'kind' | 'recordId'> & { folder?: string }

/** Those of the present account, in the order in which they go. */
export const waitingPhotos = new RecordList<WaitingPhoto>('waiting_photos', {
  read: record({ id: text, folder: text, kind: text, recordId: text, refusal: optional(text) }),
})

const blob: Reader<Blob> = value => (value instanceof Blob ? value : undefined)
export const files = new RecordParts('waiting_photo_files', blob)

/** Adds a photo in the same step as the record that waits for it, and gives its id. */
export function addPhoto(
  write: RecordWrite,
  file: Blob,
  { id = randomId(), kind, recordId, folder = 'users' }: Owner & { id?: string },
): string {
  write.put(waitingPhotos, { id, folder, kind, recordId })
  write.putPart(files, id, 0, file)
  return id
}

export function removePhoto(write: RecordWrite, id: string) {
  write.remove(waitingPhotos, id)
  write.removeParts(files, id)
}

export const fileOfPhoto = async (id: string): Promise<Blob | undefined> => (await files.of(id))[0]

/** What a form still waits for. */
export const photosFor = (kind: string, recordId: string) =>
  waitingPhotos.items.filter(photo => photo.kind === kind && photo.recordId === recordId)

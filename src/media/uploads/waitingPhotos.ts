import { randomId } from '../../base/randomId'
import { oneOf, optional, type Reader, record, text, wholeNumber } from '../../base/readers'
import { type KindWithPhotos, syncKinds } from '../../shared/syncKinds'
import { RecordList } from '../../store/RecordList'
import { RecordParts } from '../../store/RecordParts'
import { type RecordWrite, whenPhoneIsFull, writeRecords } from '../../store/writeRecords'

/**
 * What shows photos and doesn't travel between the phones: catches, whose photos go up at once, and forms, whose photos go
 * with them. Those of records that travel go with a backup.
 */
const ownKinds = ['avatar', 'catch', 'correction', 'marker', 'review', 'ticket'] as const
export type OwnKind = (typeof ownKinds)[number]
type PhotoKind = OwnKind | KindWithPhotos

/** The record or draft that shows a photo. */
export interface Owner {
  kind: PhotoKind
  recordId: string
}

/**
 * A photo on its way to the image host. The record that shows it knows it by a reference until it is sent itself,
 * and the photo stays here until then.
 */
export interface WaitingPhoto extends Owner {
  /** The same for every try, so that the image host keeps one picture. */
  id: string
  /** Of the file as it lay in the album. */
  hash?: string
  /** Where it lies, once it is up. */
  address?: string
  /** Why the image host does not take it. */
  refusal?: string
  /**
   * Since when its record names it by this address instead. The phone keeps the photo for a while: a server that was
   * put back to an earlier day may have lost it.
   */
  sent?: { as: string; at: number }
}

/** Those of the present account, in the order in which they go. */
export const waitingPhotos = new RecordList<WaitingPhoto>('waiting_photos', {
  read: record({
    id: text,
    kind: oneOf(...ownKinds, ...(Object.keys(syncKinds) as KindWithPhotos[])),
    recordId: text,
    hash: optional(text),
    address: optional(text),
    refusal: optional(text),
    sent: optional(record({ as: text, at: wholeNumber })),
  }),
})

export const readBytes: Reader<ArrayBuffer> = value => (value instanceof ArrayBuffer ? value : undefined)
export const files = new RecordParts('waiting_photo_files', readBytes)

/** Until then a photo is added only a moment later. */
export const loadPhotos = () => waitingPhotos.load()

/** Adds a photo in the same step as the record that shows it, and gives its id. */
export function addPhoto(
  write: RecordWrite,
  bytes: ArrayBuffer,
  { id = randomId(), ...photo }: Owner & { id?: string; hash?: string },
): string {
  write.put(waitingPhotos, { id, ...photo })
  write.putPart(files, id, 0, bytes)
  return id
}

/** Call it in the step in which the record gets the address, or is deleted. */
export function removePhoto(write: RecordWrite, id: string) {
  write.remove(waitingPhotos, id)
  write.removeParts(files, id)
}

whenPhoneIsFull(async () => {
  await waitingPhotos.load()
  // Without an address it goes up again, as the server was put back and may have lost it.
  const spare = waitingPhotos.items.filter(({ sent, address }) => sent && address)
  await writeRecords(write => {
    for (const { id } of spare) removePhoto(write, id)
  })
  return spare.length > 0
})

export async function fileOfPhoto(id: string): Promise<Blob | undefined> {
  const [bytes] = await files.of(id)
  return bytes && new Blob([bytes], { type: 'image/jpeg' })
}

/** Those that a record or draft shows. */
export const photosOf = (kind: PhotoKind, recordId: string) =>
  waitingPhotos.items.filter(photo => photo.kind === kind && photo.recordId === recordId)

/** The image host has lost those of a draft, so they go up again. */
export function loseAddresses(write: RecordWrite, kind: PhotoKind, recordId: string) {
  for (const { id } of photosOf(kind, recordId))
    write.update(waitingPhotos, id, photo => ({ ...photo, address: undefined }))
}

/** Tries those again that the image host has refused. */
export const retryPhotos = (kind: PhotoKind, recordId: string) =>
  writeRecords(write => {
    for (const { id, refusal } of photosOf(kind, recordId))
      if (refusal !== undefined) write.update(waitingPhotos, id, photo => ({ ...photo, refusal: undefined }))
  })

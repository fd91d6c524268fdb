/*
 * Keeps photos in an IndexedDB store, where they outlast a reload. `keepPhoto` has `listedPhoto`
 * turn a file into a record with notes, size and thumbnail, then stores it; `savedPhotos` gives
 * back all records. Both go through one shared connection, which the first call opens.
 */
import { type DBSchema, type IDBPDatabase, openDB } from 'idb'
import { randomId } from '../../base/randomId'
import { readCameraNotes } from '../../platform/pictures/cameraNotes'
import { lookIntoVideo } from '../../platform/pictures/lookIntoVideo'
import { smallerImage } from '../../platform/pictures/smallerImage'
import type { LibraryPhoto } from './PhotoLibrary'

export interface AddedPhoto extends LibraryPhoto {
  album: string
  addedAt: number
  file: Blob
  /** Missing for what cannot be read. */
  thumbnail?: Blob
}

interface Schema extends DBSchema {
  photos: { key: string; value: AddedPhoto }
}

const thumbnailSide = 400

let opened: Promise<IDBPDatabase<Schema>> | undefined
/**
 * The promise is kept, not the database, so calls that come while it is still opening share it
 * too.
 */
const database = () => {
  opened ??= openDB<Schema>('photo library', 1, {
    // Runs only when the browser has no database of this version yet. A change to the stores needs
    // a higher version number, or existing browsers never see it.
    upgrade: fresh => void fresh.createObjectStore('photos', { keyPath: 'id' }),
  })
  return opened
}

/** For `browserLibrary`: the photos that the app has saved in this browser. */
export const savedPhotos = async () => (await database()).getAll('photos')

export async function keepPhoto(file: File, album: string) {
  // The record is finished before `put` begins its transaction; IndexedDB would close one left
  // idle during such a wait.
  await (await database()).put('photos', await listedPhoto(file, album))
}

export async function listedPhoto(file: File, album: string): Promise<AddedPhoto> {
  const isVideo = file.type.startsWith('video/')
  const notes = isVideo ? {} : await readCameraNotes(file)
  // A video that cannot be looked into is still listed, with 0 seconds: without `seconds` it would
  // count as a picture.
  const video = isVideo ? await lookIntoVideo(file).catch(() => undefined) : undefined
  const thumbnail = await smallerImage(video?.picture ?? file, thumbnailSide).catch(() => undefined)
  // Measured on the thumbnail, so these are its pixels and not the original's; 0 by 0 when there
  // is none.
  const { width, height } = thumbnail ? await sizeOf(thumbnail) : { width: 0, height: 0 }
  return {
    id: randomId(),
    name: file.name,
    album,
    addedAt: Date.now(),
    width,
    height,
    takenAt: notes.takenAt ?? new Date(file.lastModified),
    position: notes.position,
    seconds: isVideo ? (video?.seconds ?? 0) : undefined,
    file,
    thumbnail,
  }
}

async function sizeOf(picture: Blob) {
  const bitmap = await createImageBitmap(picture)
  const { width, height } = bitmap
  bitmap.close()
  return { width, height }
}

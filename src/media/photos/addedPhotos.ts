import { type DBSchema, type IDBPDatabase, openDB } from 'idb'
import { randomId } from '../../base/randomId'
import { readCameraNotes } from '../../platform/pictures/cameraNotes'
import { lookIntoVideo } from '../../platform/pictures/lookIntoVideo'
import { smallerImage } from '../../platform/pictures/smallerImage'
import type { LibraryPhoto } from './PhotoLibrary'

interface AddedPhoto extends LibraryPhoto {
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
const database = () => {
  opened ??= openDB<Schema>('photo library', 1, {
    upgrade: fresh => void fresh.createObjectStore('photos', { keyPath: 'id' }),
  })
  return opened
}

/** For `browserLibrary`: photos that the user has added in this browser, and those that the app has saved. */
export const addedPhotos = async () => (await database()).getAll('photos')

export const addedPhoto = async (id: string) => (await database()).get('photos', id)

export async function addPhotoToLibrary(file: File, album: string) {
  const isVideo = file.type.startsWith('video/')
  const notes = isVideo ? {} : await readCameraNotes(file)
  const video = isVideo ? await lookIntoVideo(file).catch(() => undefined) : undefined
  const thumbnail = await smallerImage(video?.picture ?? file, thumbnailSide).catch(() => undefined)
  const { width, height } = thumbnail ? await sizeOf(thumbnail) : { width: 0, height: 0 }
  const photo: AddedPhoto = {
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
  await (await database()).put('photos', photo)
}

async function sizeOf(picture: Blob) {
  const bitmap = await createImageBitmap(picture)
  const { width, height } = bitmap
  bitmap.close()
  return { width, height }
}

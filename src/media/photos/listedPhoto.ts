/*
 * Turns a file into an entry for the list that `browserLibrary` holds in memory. Notes are read
 * from pictures only; a video gives a still and its length instead. A failed still or thumbnail
 * leaves its field out rather than failing the whole entry.
 */
import { randomId } from '../../base/randomId'
import { readCameraNotes } from '../../platform/pictures/cameraNotes'
import { lookIntoVideo } from '../../platform/pictures/lookIntoVideo'
import { smallerImage } from '../../platform/pictures/smallerImage'
import type { LibraryPhoto } from './PhotoLibrary'

export interface AddedPhoto extends LibraryPhoto {
  /**
   * `browserLibrary` uses this name as the album's id as well.
   */
  album: string
  file: Blob
  /** For an `img`; missing for what cannot be read. */
  thumbnail?: string
}

const thumbnailSide = 400

/**
 * The thumbnail becomes an object URL, which works only while this document lives, so an entry
 * cannot be stored for a later start.
 */
export async function listedPhoto(file: File, album: string): Promise<AddedPhoto> {
  const isVideo = file.type.startsWith('video/')
  const notes = isVideo ? {} : await readCameraNotes(file)
  const video = isVideo ? await lookIntoVideo(file).catch(() => undefined) : undefined
  // Made from the video's still where there is one, else from the file itself.
  const thumbnail = await smallerImage(video?.picture ?? file, thumbnailSide).catch(() => undefined)
  const { width, height } = thumbnail ? await sizeOf(thumbnail) : { width: 0, height: 0 }
  return {
    id: randomId(),
    name: file.name,
    album,
    width,
    height,
    takenAt: notes.takenAt ?? new Date(file.lastModified),
    position: notes.position,
    seconds: isVideo ? (video?.seconds ?? 0) : undefined,
    file,
    thumbnail: thumbnail && URL.createObjectURL(thumbnail),
  }
}

async function sizeOf(picture: Blob) {
  const bitmap = await createImageBitmap(picture)
  // Read before `close`, which frees the pixels and sets both sides to 0.
  const { width, height } = bitmap
  bitmap.close()
  return { width, height }
}

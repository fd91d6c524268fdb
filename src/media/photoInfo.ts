import { convertCoordinates, type Gcj02, type Wgs84 } from '../base/coordinates'
import { rounded } from '../base/numbers'
import { randomId } from '../base/randomId'
import { showToast } from '../common/popups/toast'
import { trueNow } from '../net/serverClock'
import { type CameraNotes, possibleTime, readCameraNotes } from '../platform/pictures/cameraNotes'
import { photoToSend } from '../platform/pictures/smallerImage'
import { hasStampComment, stampMark, withStampComment } from '../shared/stampMark'
import { fileHash } from './fileHash'

/** A photo in hand. Its file says nothing of place, time and camera: what is needed of them stands beside it. */
export interface PhotoInfo {
  /** Of its upload, the same for every try. */
  id: string
  file: Blob
  /** The same as the phone stores it: Safari's private tabs hang when a record and a `Blob` are stored together. */
  bytes: ArrayBuffer
  /** Where it was taken, to a metre. */
  position?: Gcj02
  takenAt: Date
  /** Of the file as it lay in the album, to know the photo again when it is chosen twice. A video has none. */
  hash?: string
}

interface Source extends CameraNotes {
  /** In the album. */
  name?: string
  /** Another form of the photo, for a web view that cannot read the first. */
  readable?: () => Promise<Blob>
}

/** Fails when the photo cannot be read. */
export async function photoInHand(original: Blob, known: Source = {}): Promise<PhotoInfo> {
  const noted = await readCameraNotes(original)
  const file = original instanceof File ? original : undefined
  const hasComment = await hasStampComment(original)
  const isStamped = hasComment || (known.name ?? file?.name)?.startsWith(stampMark)
  const shown = await redrawn(original, known.readable)
  const lastChange = possibleTime(file && new Date(file.lastModified), trueNow())
  return {
    id: (isStamped ? stampMark : '') + randomId(),
    ...(await inBytes(isStamped && !hasComment ? withStampComment(shown) : shown)),
    position: sharedPosition(known.position ?? noted.position),
    takenAt: noted.takenAt ?? possibleTime(known.takenAt) ?? lastChange ?? new Date(trueNow()),
    hash: await fileHash(original),
  }
}

export async function inBytes(file: Blob): Promise<Pick<PhotoInfo, 'file' | 'bytes'>> {
  return { file, bytes: await file.arrayBuffer() }
}

/** A video comes as the camera has stored it, with all that it has noted. */
export const videoInHand = async (
  file: Blob,
  { takenAt = new Date(), position }: CameraNotes,
): Promise<PhotoInfo> => ({
  id: randomId(),
  ...(await inBytes(file)),
  position: sharedPosition(position),
  takenAt,
})

export function tellUnreadable(names: string[], reason?: unknown) {
  // For this format, the reason says what helps.
  const isHeic = reason instanceof Error && reason.message.includes('HEIC')
  showToast(`${isHeic ? reason.message : '图片已损坏或格式不支持'}：${names.join('、')}`)
}

/** As it goes up: without the camera's notes, and small enough for any phone's memory. */
export async function redrawn(
  original: Blob,
  readable?: Source['readable'],
  signal?: AbortSignal,
): Promise<Blob> {
  try {
    return await photoToSend(original, signal)
  } catch (error) {
    if (!readable || signal?.aborted) throw error
    return photoToSend(await readable(), signal)
  }
}

function sharedPosition(position?: Wgs84): Gcj02 | undefined {
  if (!position) return undefined
  const { lat, lng, system } = convertCoordinates(position, 'gcj02')
  return { lat: rounded(lat, 5), lng: rounded(lng, 5), system }
}

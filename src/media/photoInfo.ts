import { convertCoordinates, type Gcj02, type Wgs84 } from '../base/coordinates'
import { rounded } from '../base/numbers'
import { randomId } from '../base/randomId'
import { showToast } from '../common/popups/toast'
import { trueNow } from '../net/serverClock'
import { type CameraNotes, possibleTime, readCameraNotes } from '../platform/pictures/cameraNotes'
import { photoSide, smallerImage } from '../platform/pictures/smallerImage'
import { stampMark } from '../shared/stampMark'
import { fileHash } from './fileHash'

/** A photo in hand. Its file says nothing of place, time and camera: what is needed of them stands beside it. */
export interface PhotoInfo {
  /** Of its upload, the same for every try. */
  id: string
  file: Blob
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
  const isStamped = (known.name ?? file?.name)?.startsWith(stampMark)
  const lastChange = possibleTime(file && new Date(file.lastModified), trueNow())
  return {
    id: (isStamped ? stampMark : '') + randomId(),
    file: await redrawn(original, known.readable),
    position: sharedPosition(known.position ?? noted.position),
    takenAt: possibleTime(known.takenAt) ?? noted.takenAt ?? lastChange ?? new Date(trueNow()),
    hash: await fileHash(original),
  }
}

/** A video comes as the camera has stored it, with all that it has noted. */
export const videoInHand = (file: Blob, { takenAt = new Date(), position }: CameraNotes): PhotoInfo => ({
  id: randomId(),
  file,
  position: sharedPosition(position),
  takenAt,
})

export const tellUnreadable = (names: string[]) => showToast(`图片已损坏或格式不支持：${names.join('、')}`)

/** As it goes up: without the camera's notes, and small enough for any phone's memory. */
export async function redrawn(
  original: Blob,
  readable?: Source['readable'],
  signal?: AbortSignal,
): Promise<Blob> {
  try {
    return await smallerImage(original, photoSide, signal)
  } catch (error) {
    if (!readable || signal?.aborted) throw error
    return smallerImage(await readable(), photoSide, signal)
  }
}

function sharedPosition(position?: Wgs84): Gcj02 | undefined {
  if (!position) return undefined
  const { lat, lng, system } = convertCoordinates(position, 'gcj02')
  return { lat: rounded(lat, 5), lng: rounded(lng, 5), system }
}

import { imageUrl500 } from '../../common/imageUrl'
import { ApiException } from '../../net/errors'
import { keepTrying } from '../../net/keepTrying'
import type { SendOptions } from '../../net/sendFiles'
import { sendInTurn, whileWanted } from '../../net/sendInTurn'
import { uploadFile } from '../../net/upload'
import { requestErrorMessage } from '../../net/userTexts'
import { session } from '../../store/session'
import { type RecordWrite, writeRecords } from '../../store/writeRecords'
import { uploadProgress } from './uploadProgress'
import { fileOfPhoto, removePhoto, type WaitingPhoto, waitingPhotos } from './waitingPhotos'

/** Puts a photo's address into the record that waits for it. */
export type PhotoTaker = (write: RecordWrite, photo: WaitingPhoto, address: string) => void

/** Gives the address under which the photo lies then. */
type PhotoWay = (file: Blob, photo: WaitingPhoto, options: SendOptions) => Promise<string>

export interface PhotoKind {
  take: PhotoTaker
  /** To the image host, unless the kind has a way of its own. */
  send?: PhotoWay
}

const toImageHost: PhotoWay = (file, { id, folder }, options) =>
  uploadFile(file, folder, { uploadId: id, ...options })

/** Sends what waits of these kinds, one photo after the other, whenever its owner is signed in. */
export const uploadPhotos = (kinds: Record<string, PhotoKind>, signal: AbortSignal) =>
  sendInTurn(
    () => nextPhoto(kinds),
    photo => sendPhoto(photo, kinds[photo.kind]!, signal, keepTrying),
    signal,
  )

const nextPhoto = (kinds: Record<string, PhotoKind>) =>
  session.signedIn
    ? waitingPhotos.items.find(({ kind, refusal }) => kind in kinds && refusal === undefined)
    : undefined

/** Fails when the photo has not gone up but may do so later. A refused one stays and says why. */
export const sendPhoto = (
  photo: WaitingPhoto,
  kind: PhotoKind,
  signal: AbortSignal,
  trying: typeof keepTrying = work => work(),
) =>
  whileWanted(
    () => session.signedIn && waitingPhotos.get(photo.id) !== undefined,
    signal,
    life => send(photo, kind, life, trying),
  )

async function send(
  photo: WaitingPhoto,
  { take, send: way = toImageHost }: PhotoKind,
  life: AbortSignal,
  trying: typeof keepTrying,
) {
  const { id } = photo
  try {
    const address = await addressOf(photo, way, life, trying)
    if (life.aborted) return
    if (address) uploadProgress.tell({ photoId: id, part: 1, address })
    // Both or neither: an address that is up but not entered is asked for again, by the same id.
    await writeRecords(write => {
      removePhoto(write, id)
      if (address) take(write, photo, address)
    })
    if (address) seeAgain(address)
  } catch (error) {
    if (life.aborted) return
    if (!refuses(error)) throw error
    await waitingPhotos.put({
      ...photo,
      refusal: requestErrorMessage(error.detail, '图片无法上传，请换一张'),
    })
  } finally {
    uploadProgress.tell()
  }
}

/** The browser then has it as forms and lists show it, should the network be gone when they do. */
function seeAgain(address: string) {
  fetch(imageUrl500(address), { mode: 'no-cors' }).catch(() => undefined)
}

/** Nothing when the file has gone from the phone. */
async function addressOf(
  photo: WaitingPhoto,
  send: PhotoWay,
  signal: AbortSignal,
  trying: typeof keepTrying,
): Promise<string | undefined> {
  const file = await fileOfPhoto(photo.id)
  if (!file) return undefined
  const onProgress = (part: number) => uploadProgress.tell({ photoId: photo.id, part })
  const upload = () => send(file, photo, { signal, onProgress }).finally(() => uploadProgress.tell())
  return trying(upload, error => !refuses(error), signal)
}

/** Something is wrong with the picture itself. */
const refuses = (error: unknown): error is ApiException =>
  error instanceof ApiException && [400, 413, 415, 422].includes(error.code)

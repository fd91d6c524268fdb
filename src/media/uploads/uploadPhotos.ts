import { absoluteImageUrl, imageUrl500 } from '../../common/imageUrl'
import { ApiException, ImageHostException } from '../../net/errors'
import { keepTrying } from '../../net/keepTrying'
import type { SendOptions } from '../../net/sendFiles'
import { sendInTurn, whileWanted } from '../../net/sendInTurn'
import { uploadFile } from '../../net/upload'
import { requestErrorMessage } from '../../net/userTexts'
import { fetchByBrowser } from '../../platform/phoneNetwork'
import { session } from '../../store/session'
import { writeRecords } from '../../store/writeRecords'
import { uploadProgress } from './uploadProgress'
import { fileOfPhoto, type KindAtOnce, type WaitingPhoto, waitingPhotos } from './waitingPhotos'

/** Uploads a photo, and gives its address. */
export type PhotoWay = (file: Blob, photo: WaitingPhoto, options: SendOptions) => Promise<string>

const toImageHost: PhotoWay = (file, { id }, options) =>
  uploadFile(file, 'users', { uploadId: id, ...options })

/** Sends what waits of a kind, one photo after the other, whenever its owner is signed in. */
export const uploadPhotos = (kind: KindAtOnce, signal: AbortSignal, way?: PhotoWay) =>
  sendInTurn(
    () => nextPhoto(kind),
    photo => sendPhoto(photo, signal, { way, trying: keepTrying }),
    signal,
  )

const nextPhoto = (kind: KindAtOnce) =>
  session.signedIn
    ? waitingPhotos.items.find(
        photo => photo.kind === kind && photo.address === undefined && photo.refusal === undefined,
      )
    : undefined

interface Sending {
  way?: PhotoWay
  trying?: typeof keepTrying
}

/** Fails when the photo has not gone up but may do so later. A refused one says why. */
export const sendPhoto = (
  photo: WaitingPhoto,
  signal: AbortSignal,
  { way, trying = work => work() }: Sending = {},
) =>
  whileWanted(
    () => session.signedIn && waitingPhotos.get(photo.id) !== undefined,
    signal,
    async life => {
      try {
        await trying(() => uploadPhoto(photo, life, way), mayGoUpLater, life)
      } catch (error) {
        if (life.aborted) return
        if (mayGoUpLater(error)) throw error
        const refusal = requestErrorMessage(toldBy(error), '图片无法上传，请换一张')
        await changePhoto(photo.id, { refusal })
      }
    },
  )

/** Nothing happens where its record was deleted meanwhile, or another account has signed in. */
const changePhoto = (id: string, changes: Partial<WaitingPhoto>) =>
  writeRecords(write => write.update(waitingPhotos, id, photo => ({ ...photo, ...changes })))

/** The phone no longer has the file. */
export class PhotoLostError extends Error {
  constructor() {
    super('有图片已不在手机上，请移除后重试')
  }
}

/** Puts a photo on the image host, unless it is there, and gives the address, which the phone then remembers. */
export async function uploadPhoto(photo: WaitingPhoto, signal: AbortSignal, way = toImageHost) {
  const { id } = photo
  if (photo.address) return photo.address
  const file = await fileOfPhoto(id)
  if (!file) throw new PhotoLostError()
  const onProgress = (part: number) => uploadProgress.tell(id, part)
  const send = () => way(file, photo, { signal, onProgress })
  const address = await send()
    // The leave to upload ends after minutes. A phone that slept meanwhile gets a new one.
    .catch(error => (isForbidden(error) ? send() : Promise.reject(error)))
    .finally(() => uploadProgress.tell(id))
  await changePhoto(id, { address, refusal: undefined })
  seeAgain(address)
  return address
}

/** Loads the size that forms and lists show, so that the browser has it when there is no network. */
function seeAgain(address: string) {
  fetchByBrowser(imageUrl500(absoluteImageUrl(address)), { mode: 'no-cors' }).catch(() => undefined)
}

/** What the host or the phone says of the failure; a status code tells the user nothing. */
function toldBy(error: unknown): unknown {
  if (!(error instanceof ApiException)) return error
  const isBare = error instanceof ImageHostException && error.detail === error.message
  return isBare ? '上传失败，请稍后重试' : error.detail
}

const isForbidden = (error: unknown) => error instanceof ImageHostException && error.code === 403

/** True unless the picture itself is wrong, or the image host refuses it: another try may succeed. */
const mayGoUpLater = (error: unknown) =>
  !(error instanceof PhotoLostError) &&
  !isForbidden(error) &&
  !(error instanceof ApiException && [400, 413, 415, 422].includes(error.code))

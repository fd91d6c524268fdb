import { hourMs } from '../../base/chinaTime'
import { absoluteImageUrl } from '../../common/imageUrl'
import { ApiException, ImageHostException } from '../../net/errors'
import { GrowingPause } from '../../net/GrowingPause'
import { nextChance } from '../../net/keepTrying'
import type { SendOptions } from '../../net/sendFiles'
import { sendInTurn, whileWanted } from '../../net/sendInTurn'
import { uploadFile } from '../../net/upload'
import { requestErrorMessage } from '../../net/userTexts'
import { session } from '../../store/session'
import { writeRecords } from '../../store/writeRecords'
import { loadSmall } from '../loadSmall'
import { uploadProgress } from './uploadProgress'
import { fileOfPhoto, type OwnKind, type WaitingPhoto, waitingPhotos } from './waitingPhotos'

/** Uploads a photo, and gives its address. */
export type PhotoWay = (file: Blob, photo: WaitingPhoto, options: SendOptions) => Promise<string>

const toImageHost: PhotoWay = (file, { id }, options) =>
  uploadFile(file, 'users', { uploadId: id, ...options })

/**
 * Sends what waits of a kind, one photo after the other, whenever its owner is signed in. One that doesn't go up lets the
 * others pass; when none does, the pauses grow, as each try sends a whole photo.
 */
export async function uploadPhotos(kind: OwnKind, signal: AbortSignal, way?: PhotoWay) {
  const pause = new GrowingPause(3000, hourMs)
  const failed = new Set<string>()
  const next = () => photosToSend(kind).find(({ id }) => !failed.has(id)) ?? photosToSend(kind)[0]
  const send = async (photo: WaitingPhoto) => {
    try {
      await sendPhoto(photo, signal, way)
      pause.beginAnew()
    } catch {
      failed.add(photo.id)
      if (photosToSend(kind).some(({ id }) => !failed.has(id))) return
      await nextChance(pause.next(), signal)
      failed.clear()
    }
  }
  await sendInTurn(next, send, signal)
}

const photosToSend = (kind: OwnKind) =>
  session.signedIn
    ? waitingPhotos.items.filter(
        photo => photo.kind === kind && photo.address === undefined && photo.refusal === undefined,
      )
    : []

/** Fails when the photo has not gone up but may do so later. A refused one says why. */
export const sendPhoto = (photo: WaitingPhoto, signal: AbortSignal, way?: PhotoWay) =>
  whileWanted(
    () => session.signedIn && waitingPhotos.get(photo.id) !== undefined,
    signal,
    async life => {
      try {
        await uploadPhoto(photo, life, way)
      } catch (error) {
        if (life.aborted) return
        if (mayGoUpLater(error)) throw error
        const refusal = requestErrorMessage(toldBy(error), '图片无法上传，请换一张')
        await note(photo, { refusal })
      }
    },
  )

/** The phone no longer has the file. */
export class PhotoLostError extends Error {
  constructor() {
    super('有图片已不在手机上，请移除后重试')
  }
}

/** Of photos that are up, while a full phone can't note it: they need not go up again. */
const unnoted = new Map<string, string>()

/** Puts a photo on the image host, unless it is there, and gives the address, which the phone then remembers. */
export async function uploadPhoto(photo: WaitingPhoto, signal: AbortSignal, way = toImageHost) {
  const { id } = photo
  if (photo.address) return photo.address
  const address = unnoted.get(id) ?? (await send(photo, signal, way))
  unnoted.set(id, address)
  await note(photo, { address, refusal: undefined })
  unnoted.delete(id)
  // So that the browser has it when there is no network.
  loadSmall(address).catch(() => undefined)
  return address
}

async function send(photo: WaitingPhoto, signal: AbortSignal, way: PhotoWay): Promise<string> {
  const { id, sent } = photo
  if (sent && (await isThere(sent.as, signal))) return sent.as
  const file = await fileOfPhoto(id)
  if (!file) throw new PhotoLostError()
  const onProgress = (part: number) => uploadProgress.tell(id, part)
  const once = () => way(file, photo, { signal, onProgress })
  return (
    once()
      // The leave to upload ends after minutes. A phone that slept meanwhile gets a new one.
      .catch(error => (isForbidden(error) ? once() : Promise.reject(error)))
      .finally(() => uploadProgress.tell(id))
  )
}

/**
 * A server that was put back may have it all the same. What the browser remembers says nothing, nor does the login page
 * of a hotel's network.
 */
const isThere = (address: string, signal: AbortSignal) =>
  fetch(absoluteImageUrl(address), { method: 'HEAD', cache: 'no-store', signal }).then(
    ({ ok, headers }) => ok && headers.get('content-type')?.startsWith('image/') === true,
    () => false,
  )

/** Meanwhile a form may have handed the photo over, its record have been deleted, or another account have signed in. */
const note = ({ id }: WaitingPhoto, news: Pick<WaitingPhoto, 'address' | 'refusal'>) =>
  writeRecords(write => write.update(waitingPhotos, id, present => ({ ...present, ...news })))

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

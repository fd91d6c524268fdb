import { inTurn } from '../../base/inTurn'
import { hasStampComment, withStampComment } from '../../shared/stampMark'
import { drawAnew, type PictureStamp } from './drawAnew'
import type { PictureAnswer, PictureOrder } from './pictureWorker'
// Inline, so that it starts without a network, too.
import PictureWorker from './pictureWorker?worker&inline'

/** Pixels of the longer side of a photo that is sent: enough for a large screen, a tenth of a camera's file. */
const photoSide = 2560

const next = inTurn()

/**
 * A JPEG whose longer side has at most so many pixels, upright and without place, time and camera. One after
 * the other: an unpacked photo takes 200 MB.
 */
export const smallerImage = (picture: Blob, longestSide: number, signal?: AbortSignal) =>
  drawNext({ picture, longestSide, quality: 0.88 }, signal)

/** The same for a photo that others will see. */
export const photoToSend = (picture: Blob, signal?: AbortSignal) =>
  drawNext({ picture, longestSide: photoSide, keepsWriting: true, quality: 0.88 }, signal)

/** Nearly as sharp as it was. */
const ownQuality = 0.95

/** The picture in its own size, with something drawn on it. */
export const stampPicture = (picture: Blob, stamp: PictureStamp) =>
  drawNext({ picture, quality: ownQuality, stamp })

/** The picture in its own size, turned to the right by so many degrees: 90, 180 or 270. */
export const turnPicture = (picture: Blob, turn: number) => drawNext({ picture, quality: ownQuality, turn })

const drawNext = (order: PictureOrder, signal?: AbortSignal) =>
  next(async () => {
    signal?.throwIfAborted()
    return drawn(order)
  })

/** Pixels. A worker unpacks all of a picture, which takes four bytes for each; a page only as much as it draws. */
const mostInWorker = 50_000_000

/** A photo that bears its place goes on saying so. */
async function drawn(order: PictureOrder): Promise<Blob> {
  const source = new Image()
  source.src = URL.createObjectURL(order.picture)
  try {
    await new Promise((resolve, reject) => {
      source.onload = resolve
      source.onerror = reject
    })
    const isLarge = source.naturalWidth * source.naturalHeight > mostInWorker
    const jpeg = isLarge
      ? await inPage(order, source)
      : await inWorker(order).catch(() => inPage(order, source))
    if (jpeg) return order.stamp || (await hasStampComment(order.picture)) ? withStampComment(jpeg) : jpeg
  } catch {
    // The user reads what helps.
  } finally {
    URL.revokeObjectURL(source.src)
  }
  const beginning = await order.picture.slice(4, 12).text()
  throw new Error(/^ftyp(he|mif)/.test(beginning) ? heicText : '图片已损坏或格式不支持，请换一张')
}

/** How newer phones store photos, which only Safari reads. */
const heicText = '浏览器打不开HEIC照片，请在相机设置中改用JPEG格式'

/** Fails where no worker can draw; a picture that it cannot read gives nothing. */
function inWorker(order: PictureOrder): Promise<PictureAnswer> {
  return new Promise<PictureAnswer>((resolve, reject) => {
    if (typeof OffscreenCanvas === 'undefined') throw new Error('No canvas outside of the page')
    const worker = new PictureWorker()
    const end = () => worker.terminate()
    worker.onmessage = ({ data }: MessageEvent<PictureAnswer>) => {
      end()
      resolve(data)
    }
    worker.onerror = event => {
      end()
      reject(new Error(event.message))
    }
    worker.postMessage(order)
  })
}

function inPage(order: PictureOrder, source: HTMLImageElement): Promise<PictureAnswer> {
  const makeCanvas = (width: number, height: number) =>
    Object.assign(document.createElement('canvas'), { width, height })
  const canvas = drawAnew(
    { source, width: source.naturalWidth, height: source.naturalHeight },
    order,
    makeCanvas,
  )
  return new Promise(resolve =>
    canvas.toBlob(smaller => resolve(smaller ?? undefined), 'image/jpeg', order.quality),
  )
}

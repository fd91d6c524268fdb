import { inTurn } from '../../base/inTurn'
import { drawAnew, type PictureStamp } from './drawAnew'
import type { PictureAnswer, PictureOrder } from './pictureWorker'
// Inline, so that it starts without a network, too.
import PictureWorker from './pictureWorker?worker&inline'

/** Pixels of the longer side of a photo that is sent: enough for a large screen, a tenth of a camera's file. */
export const photoSide = 2560

const next = inTurn()

/**
 * A JPEG whose longer side has at most so many pixels, upright and without place, time and camera. One after
 * the other: an unpacked photo takes 200 MB.
 */
export const smallerImage = (picture: Blob, longestSide: number, signal?: AbortSignal) =>
  drawNext({ picture, longestSide, quality: 0.88 }, signal)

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

async function drawn(order: PictureOrder): Promise<Blob> {
  const smaller = await inWorker(order).catch(() => inPage(order).catch(() => undefined))
  if (!smaller) throw new Error('图片已损坏或格式不支持，请换一张')
  return smaller
}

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

async function inPage(order: PictureOrder): Promise<PictureAnswer> {
  const makeCanvas = (width: number, height: number) =>
    Object.assign(document.createElement('canvas'), { width, height })
  const canvas = await drawAnew(order, makeCanvas)
  return new Promise(resolve =>
    canvas.toBlob(smaller => resolve(smaller ?? undefined), 'image/jpeg', order.quality),
  )
}

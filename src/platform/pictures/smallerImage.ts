import { inTurn } from '../../base/inTurn'
import { drawSmaller, type PictureStamp } from './drawSmaller'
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

/** The picture in its own size and nearly its own sharpness, with something drawn on it. */
export const stampPicture = (picture: Blob, stamp: PictureStamp) =>
  drawNext({ picture, longestSide: Number.POSITIVE_INFINITY, quality: 0.95, stamp })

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

async function inPage({ picture, longestSide, quality, stamp }: PictureOrder): Promise<PictureAnswer> {
  const makeCanvas = (width: number, height: number) =>
    Object.assign(document.createElement('canvas'), { width, height })
  const canvas = await drawSmaller(picture, longestSide, makeCanvas, stamp)
  return new Promise(resolve =>
    canvas.toBlob(smaller => resolve(smaller ?? undefined), 'image/jpeg', quality),
  )
}

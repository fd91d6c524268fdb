/*
 * Draws one ordered picture away from the page's thread and posts back a JPEG. Each message gets a
 * single answer, whether the drawing worked or not.
 */
import { type Drawing, drawAnew } from './drawAnew'

export interface PictureOrder extends Drawing {
  picture: Blob
  quality: number
}

/** Nothing when the picture cannot be read. */
export type PictureAnswer = Blob | undefined

addEventListener('message', async ({ data }: MessageEvent<PictureOrder>) => {
  let answer: PictureAnswer
  try {
    const source = await createImageBitmap(data.picture, { imageOrientation: 'from-image' })
    const { width, height } = source
    const makeCanvas = (width: number, height: number) => new OffscreenCanvas(width, height)
    const canvas = drawAnew({ source, width, height }, data, makeCanvas)
    source.close()
    answer = await canvas.convertToBlob({ type: 'image/jpeg', quality: data.quality })
  } catch {
    // A rejection in this async listener would not reach the page's `onerror`, whose promise would
    // then stay open.
    answer = undefined
  }
  postMessage(answer)
})

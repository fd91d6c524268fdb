import { type Drawing, drawAnew } from './drawAnew'

export interface PictureOrder extends Drawing {
  quality: number
}

/** Nothing when the picture cannot be read. */
export type PictureAnswer = Blob | undefined

addEventListener('message', async ({ data }: MessageEvent<PictureOrder>) => {
  let answer: PictureAnswer
  try {
    const canvas = await drawAnew(data, (width, height) => new OffscreenCanvas(width, height))
    answer = await canvas.convertToBlob({ type: 'image/jpeg', quality: data.quality })
  } catch {
    answer = undefined
  }
  postMessage(answer)
})

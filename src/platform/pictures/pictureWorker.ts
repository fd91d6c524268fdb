import { drawSmaller, type PictureStamp } from './drawSmaller'

export interface PictureOrder {
  picture: Blob
  longestSide: number
  quality: number
  stamp?: PictureStamp
}

/** Nothing when the picture cannot be read. */
export type PictureAnswer = Blob | undefined

addEventListener('message', async ({ data }: MessageEvent<PictureOrder>) => {
  const { picture, longestSide, quality, stamp } = data
  let answer: PictureAnswer
  try {
    const canvas = await drawSmaller(
      picture,
      longestSide,
      (width, height) => new OffscreenCanvas(width, height),
      stamp,
    )
    answer = await canvas.convertToBlob({ type: 'image/jpeg', quality })
  } catch {
    answer = undefined
  }
  postMessage(answer)
})

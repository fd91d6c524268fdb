/** What both a page and a worker can draw on. */
type Canvas = HTMLCanvasElement | OffscreenCanvas

/** Drawn on a picture whose size it was made for. */
export interface PictureStamp {
  picture: ImageBitmap
  left: number
  top: number
}

/** Draws a picture anew, upright and not longer than so many pixels: nothing that the camera has noted is left. */
export async function drawSmaller<C extends Canvas>(
  picture: Blob,
  longestSide: number,
  makeCanvas: (width: number, height: number) => C,
  stamp?: PictureStamp,
): Promise<C> {
  const bitmap = await createImageBitmap(picture, { imageOrientation: 'from-image' })
  const factor = Math.min(1, longestSide / Math.max(bitmap.width, bitmap.height))
  const width = Math.max(1, Math.round(bitmap.width * factor))
  const height = Math.max(1, Math.round(bitmap.height * factor))
  const canvas = makeCanvas(width, height)
  const pen = canvas.getContext('2d') as CanvasRenderingContext2D
  // Where a picture is see-through, a JPEG would be black.
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, width, height)
  pen.imageSmoothingQuality = 'high'
  pen.drawImage(bitmap, 0, 0, width, height)
  bitmap.close()
  if (stamp) pen.drawImage(stamp.picture, stamp.left, stamp.top)
  return canvas
}

/** What both a page and a worker can draw on. */
type Canvas = HTMLCanvasElement | OffscreenCanvas

/** Drawn on a picture whose size it was made for. */
export interface PictureStamp {
  picture: ImageBitmap
  left: number
  top: number
}

export interface Drawing {
  picture: Blob
  /** In pixels, at most; missing for a picture that keeps its size. */
  longestSide?: number
  /** Degrees to the right, by quarters. */
  turn?: number
  stamp?: PictureStamp
}

/** Draws a picture anew and upright: nothing that the camera has noted is left. */
export async function drawAnew<C extends Canvas>(
  { picture, longestSide = Number.POSITIVE_INFINITY, turn = 0, stamp }: Drawing,
  makeCanvas: (width: number, height: number) => C,
): Promise<C> {
  const bitmap = await createImageBitmap(picture, { imageOrientation: 'from-image' })
  const factor = Math.min(1, longestSide / Math.max(bitmap.width, bitmap.height))
  const width = Math.max(1, Math.round(bitmap.width * factor))
  const height = Math.max(1, Math.round(bitmap.height * factor))
  const canvas = turn % 180 === 0 ? makeCanvas(width, height) : makeCanvas(height, width)
  const pen = canvas.getContext('2d') as CanvasRenderingContext2D
  // Where a picture is see-through, a JPEG would be black.
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, canvas.width, canvas.height)
  pen.imageSmoothingQuality = 'high'
  pen.translate(canvas.width / 2, canvas.height / 2)
  pen.rotate((turn * Math.PI) / 180)
  pen.drawImage(bitmap, -width / 2, -height / 2, width, height)
  pen.resetTransform()
  bitmap.close()
  if (stamp) pen.drawImage(stamp.picture, stamp.left, stamp.top)
  return canvas
}

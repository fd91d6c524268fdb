import { sentScale } from '../../shared/sentSize'

/** What both a page and a worker can draw on. */
type Canvas = HTMLCanvasElement | OffscreenCanvas

/** Drawn on a picture whose size it was made for. */
export interface PictureStamp {
  picture: ImageBitmap
  left: number
  top: number
}

export interface Drawing {
  /** In pixels, at most; missing for a picture that keeps its size. */
  longestSide?: number
  /** Very long pictures stay so large that their writing can be read. */
  keepsWriting?: boolean
  /** Degrees to the right, by quarters. */
  turn?: number
  stamp?: PictureStamp
}

/** An opened picture, upright. */
interface Opened {
  source: ImageBitmap | HTMLImageElement
  width: number
  height: number
}

/** Draws a picture anew: nothing that the camera has noted is left. */
export function drawAnew<C extends Canvas>(
  { source, ...size }: Opened,
  { longestSide = Number.POSITIVE_INFINITY, keepsWriting = false, turn = 0, stamp }: Drawing,
  makeCanvas: (width: number, height: number) => C,
): C {
  const factor = keepsWriting
    ? sentScale(longestSide, size.width, size.height)
    : Math.min(1, longestSide / Math.max(size.width, size.height))
  const width = Math.max(1, Math.round(size.width * factor))
  const height = Math.max(1, Math.round(size.height * factor))
  const canvas = turn % 180 === 0 ? makeCanvas(width, height) : makeCanvas(height, width)
  const pen = canvas.getContext('2d') as CanvasRenderingContext2D
  // Where a picture is see-through, a JPEG would be black.
  pen.fillStyle = '#fff'
  pen.fillRect(0, 0, canvas.width, canvas.height)
  pen.imageSmoothingQuality = 'high'
  pen.translate(canvas.width / 2, canvas.height / 2)
  pen.rotate((turn * Math.PI) / 180)
  pen.drawImage(source, -width / 2, -height / 2, width, height)
  pen.resetTransform()
  if (stamp) pen.drawImage(stamp.picture, stamp.left, stamp.top)
  return canvas
}

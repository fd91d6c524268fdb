/*
 * Draws a laid-out stamp on a canvas of its own, as large as the stamp with its margins, and hands
 * that picture to `stampPicture` with its corner in the photo. Measuring and drawing build their
 * font with the same function, so lines that were broken by `measureStampText` keep their width
 * when drawn.
 */
import logo from '../../common/art/logo.svg'
import { stampPicture } from '../../platform/pictures/smallerImage'
import { type Measure, type Stamp, type StampText, stampShades } from './stampLayout'

/**
 * A canvas font takes no CSS variables, so the family is looked up first.
 */
const fontOf = ({ size, weight }: Pick<StampText, 'size' | 'weight'>) =>
  `${weight} ${size}px ${getComputedStyle(document.documentElement).getPropertyValue('--font-family')}`

let ruler: CanvasRenderingContext2D | undefined

export const measureStampText: Measure = (text, look) => {
  ruler ??= document.createElement('canvas').getContext('2d')!
  ruler.font = fontOf(look)
  const { width, fontBoundingBoxAscent, fontBoundingBoxDescent } = ruler.measureText(text)
  return { width, ascent: fontBoundingBoxAscent, descent: fontBoundingBoxDescent }
}

/** The photo in full size with the stamp on it, as a JPEG. */
export async function composeWatermark(photo: Blob, stamp: Stamp): Promise<Blob> {
  // Letters may reach a little beyond their box.
  const left = stamp.left - stamp.margin
  const top = stamp.top - stamp.margin
  const canvas = document.createElement('canvas')
  canvas.width = Math.ceil(stamp.width + 2 * stamp.margin)
  canvas.height = Math.ceil(stamp.height + 2 * stamp.margin)
  const pen = canvas.getContext('2d')!
  pen.translate(-left, -top)
  pen.fillStyle = stamp.colour
  pen.shadowColor = '#000'
  for (const line of stamp.texts) {
    pen.font = fontOf(line)
    // Letters of 100 px get a blur of 20 px, then one of 10 px over it.
    for (const shade of stampShades) {
      pen.shadowBlur = shade * line.size
      pen.fillText(line.text, line.left, line.baseline)
    }
  }
  pen.shadowColor = 'transparent'
  if (stamp.logo) {
    const { left, top, side } = stamp.logo
    const picture = Object.assign(new Image(), { src: logo })
    // An image that has not loaded yet would draw nothing.
    await picture.decode()
    pen.drawImage(picture, left, top, side, side)
  }
  return stampPicture(photo, { picture: await createImageBitmap(canvas), left, top })
}

/*
 * Renders one numbered sample photo as JPEG bytes. The number alone settles the picture and
 * whether it lies on its side or is cut short, while the time goes only into the camera notes. The
 * scene is drawn upright first, laid on its side if the notes say so, then encoded and given its
 * notes.
 */
import { type Canvas, createCanvas, Image, type SKRSContext2D } from '@napi-rs/canvas'
import { drawPlace } from '../../world/places/drawPlace'
import { layCatch } from '../catches/drawCatch'
import { withCameraNotes } from './cameraNotes'
import { isDamaged, notesOf, photoHeight, photoWidth, speciesOn, spotOf } from './phonePhotos'

/** A catch on the ground, or the view of a spot, as a phone's camera stores it. */
export function drawPhoto(number: number, takenAt: number): Buffer {
  const notes = notesOf(number, takenAt)
  const canvas = notes.turned ? createCanvas(photoHeight, photoWidth) : createCanvas(photoWidth, photoHeight)
  const pen = canvas.getContext('2d')
  const species = speciesOn(number)
  if (species) layCatch(pen, species, number)
  else drawView(pen, number)
  const seen = notes.turned ? onItsSide(canvas) : canvas
  const jpeg = withCameraNotes(seen.toBuffer('image/jpeg', 72), notes)
  // The notes stand at the front and take fewer than 500 bytes, so a damaged file keeps them whole
  // and loses its picture.
  return isDamaged(number) ? jpeg.subarray(0, 500) : jpeg
}

function onItsSide(upright: Canvas) {
  const canvas = createCanvas(upright.height, upright.width)
  const pen = canvas.getContext('2d')
  // Moves the upper left corner to the lower left: a point (x, y) of the upright picture lands at
  // (y, 480 - x). Its top edge becomes the left one, which is what orientation 6 in the notes
  // tells a viewer to turn back.
  pen.translate(0, upright.width)
  pen.rotate(-Math.PI / 2)
  pen.drawImage(upright, 0, 0)
  return canvas
}

function drawView(pen: SKRSContext2D, number: number) {
  const { width, height } = pen.canvas
  const view = pictureOf(drawPlace(spotOf(number), number))
  // The larger ratio fills the canvas without a gap and cuts off the rest evenly. A view of 1000
  // by 500 on 640 by 480 gets 0.96, not 0.64, and loses 160 on the left and right.
  const factor = Math.max(width / view.width, height / view.height)
  const [w, h] = [view.width * factor, view.height * factor]
  pen.drawImage(view, (width - w) / 2, (height - h) / 2, w, h)
}

function pictureOf(file: Uint8Array): Image {
  const image = new Image()
  image.src = Buffer.from(file)
  return image
}

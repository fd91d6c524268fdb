/*
 * Draws a numbered phone photo and gives it as JPEG bytes. The picture is painted upright, laid on
 * its side if its notes say so, encoded, given its camera notes and, for some numbers, cut short.
 * Strokes, colours and tilt follow from the number without chance, so a photo can be drawn again
 * alike.
 */
import { type Canvas, createCanvas, Image, type SKRSContext2D } from '@napi-rs/canvas'
import { drawFish } from '../fish/pictures/drawFish'
import { fishLooks } from '../fish/pictures/fishLooks'
import { drawPlace } from '../places/placePictures'
import { withCameraNotes } from './cameraNotes'
import { isDamaged, notesOf, photoHeight, photoWidth, spotOf } from './phonePhotos'

/** Deck, grass, ice, sand: a colour, and that of its boards, blades, pieces or grains. */
const grounds = [
  ['#a9865f', '#8d6c48'],
  ['#6f9a55', '#5a8443'],
  ['#dfeaf0', '#c3d6e0'],
  ['#d9c49a', '#c7ae80'],
] as const

/** A catch on the ground, or the view of a spot, as a phone's camera stores it. */
export function drawPhoto(number: number, takenAt: number): Buffer {
  const notes = notesOf(number, takenAt)
  // A turned photo starts with its sides swapped; `onItsSide` swaps them back, so the stored
  // pixels measure the same either way.
  const canvas = notes.turned ? createCanvas(photoHeight, photoWidth) : createCanvas(photoWidth, photoHeight)
  const pen = canvas.getContext('2d')
  if (number % 4 === 3) drawView(pen, number)
  else drawCatch(pen, number)
  const seen = notes.turned ? onItsSide(canvas) : canvas
  const jpeg = withCameraNotes(seen.toBuffer('image/jpeg', 72), notes)
  // Cut last, so the file starts like the whole one but breaks off after 500 bytes.
  return isDamaged(number) ? jpeg.subarray(0, 500) : jpeg
}

function onItsSide(upright: Canvas) {
  const canvas = createCanvas(upright.height, upright.width)
  const pen = canvas.getContext('2d')
  // The quarter turn to the left alone would land above the canvas; moving the origin down first
  // brings it in. The upper right corner ends at the upper left.
  pen.translate(0, upright.width)
  pen.rotate(-Math.PI / 2)
  pen.drawImage(upright, 0, 0)
  return canvas
}

function drawView(pen: SKRSContext2D, number: number) {
  const { width, height } = pen.canvas
  const view = pictureOf(drawPlace(spotOf(number), number))
  // The larger factor fills the canvas: a 200×200 view on 300×400 grows to 400×400 and loses 50 on
  // the left and right.
  const factor = Math.max(width / view.width, height / view.height)
  const [w, h] = [view.width * factor, view.height * factor]
  pen.drawImage(view, (width - w) / 2, (height - h) / 2, w, h)
}

function drawCatch(pen: SKRSContext2D, number: number) {
  const { width, height } = pen.canvas
  const [ground, pieces] = grounds[number % grounds.length]!
  pen.fillStyle = ground
  pen.fillRect(0, 0, width, height)
  pen.strokeStyle = pieces
  pen.lineWidth = 3
  for (let i = 0; i < 40; i++) {
    const [x, y] = [(i * 157 + number * 31) % width, (i * 89) % height]
    pen.beginPath()
    pen.moveTo(x, y)
    pen.lineTo(x + 26 + (i % 5) * 9, y + (i % 3) * 4 - 4)
    pen.stroke()
  }
  const looks = Object.values(fishLooks)
  const fish = pictureOf(Buffer.from(drawFish(looks[(number * 7) % looks.length]!, width, { onLand: true })))
  pen.translate(width / 2, height / 2)
  // Between -30 and 29 degrees: number 1 gives 47 - 30 = 17.
  pen.rotate((((number * 47) % 60) - 30) * (Math.PI / 180))
  pen.drawImage(fish, -width / 2, -width / 2)
  pen.resetTransform()
}

function pictureOf(file: Uint8Array): Image {
  const image = new Image()
  image.src = Buffer.from(file)
  return image
}

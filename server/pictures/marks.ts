import { createCanvas, type SKRSContext2D } from '@napi-rs/canvas'
import { signColours } from '../../src/shared/placeKind'

const side = 112

const marks = { 'pin.png': drawPin, 'catchPoint.jpg': drawCatchPoint }

/** One of the two marks that small maps ask the image host for: the dropped pin, and a place of catches. */
export function drawMark(name: keyof typeof marks): Buffer {
  const canvas = createCanvas(side, side)
  marks[name](canvas.getContext('2d'))
  return canvas.toBuffer('image/png')
}

/** Its tip stands at the middle of the lower edge. */
function drawPin(pen: SKRSContext2D) {
  pen.fillStyle = '#e5533d'
  pen.beginPath()
  pen.moveTo(56, 112)
  pen.bezierCurveTo(50, 92, 18, 74, 18, 42)
  pen.arc(56, 42, 38, Math.PI, 0)
  pen.bezierCurveTo(94, 74, 62, 92, 56, 112)
  pen.fill()
  disc(pen, 42, 15, '#ffffff')
}

function drawCatchPoint(pen: SKRSContext2D) {
  disc(pen, 56, 54, '#ffffff')
  disc(pen, 56, 48, signColours.green)
  drawWhiteFish(pen, 54, 56, 30)
}

function disc(pen: SKRSContext2D, y: number, radius: number, colour: string) {
  pen.fillStyle = colour
  pen.beginPath()
  pen.arc(side / 2, y, radius, 0, Math.PI * 2)
  pen.fill()
}

/** Swims to the left; `half` is half its length without the tail. */
export function drawWhiteFish(pen: SKRSContext2D, x: number, y: number, half: number) {
  pen.fillStyle = '#ffffff'
  pen.beginPath()
  pen.moveTo(x - half, y)
  pen.quadraticCurveTo(x, y - half * 1.1, x + half * 0.8, y)
  pen.quadraticCurveTo(x, y + half * 1.1, x - half, y)
  pen.moveTo(x + half * 0.55, y)
  pen.lineTo(x + half * 1.3, y - half * 0.5)
  pen.lineTo(x + half * 1.3, y + half * 0.5)
  pen.fill()
}

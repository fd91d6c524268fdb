/*
 * Paints a square JPEG avatar that depends on nothing but the angler's id, so the same id gives
 * the same scene again. Remainders of the id choose the colours, the place of the sun and the
 * figure. The layers go from back to front: sky, sun, sail or lighthouse, the two waves, and last
 * the fish.
 */
import { createCanvas, type SKRSContext2D } from '@napi-rs/canvas'
import { drawWhiteFish } from '../pictures/marks'

const side = 240

/** Dawn, noon, evening, mist, night: the sky from top to bottom, and two waves. */
const hours = [
  ['#f7b28c', '#fde6c8', '#4f8c95', '#2a6d80'],
  ['#7fc4e8', '#d8f0f7', '#2f8fa3', '#1d6b80'],
  ['#e8786a', '#f9c98f', '#5a5f8c', '#3a3f69'],
  ['#b9cdd3', '#eef3f2', '#7fa3a6', '#557f86'],
  ['#1c3254', '#4a6a8f', '#173a52', '#0e2638'],
] as const

/** Sky, sun and sea at an hour of the angler's own, with a fish, a sail or a lighthouse. */
export function drawAvatar(id: number): Buffer {
  const canvas = createCanvas(side, side)
  const pen = canvas.getContext('2d')
  // For 10001 the remainder by 5 is 1, so noon, and the remainder by 3 is 2, so a lighthouse. The
  // fallback serves an id that gives no index, such as a negative one.
  const [top, low, farWave, nearWave] = hours[id % hours.length] ?? hours[0]
  const sky = pen.createLinearGradient(0, 0, 0, side)
  sky.addColorStop(0, top)
  sky.addColorStop(0.7, low)
  pen.fillStyle = sky
  pen.fillRect(0, 0, side, side)
  pen.fillStyle = 'rgb(255 250 225 / 0.9)'
  pen.beginPath()
  // Keeps the centre of the sun between 60 and 179, so its disc is never cut by the edge. 10001
  // puts it at 131.
  pen.arc(60 + ((id * 31) % 120), 70, 26, 0, Math.PI * 2)
  pen.fill()
  // Both stand before the waves are painted, because the water has to cover the hull and the foot
  // of the tower.
  if (id % 3 === 1) drawSail(pen)
  if (id % 3 === 2) drawLighthouse(pen)
  drawWaves(pen, 150, farWave)
  drawWaves(pen, 182, nearWave)
  if (id % 3 === 0) drawWhiteFish(pen, 116, 176, 42)
  return canvas.toBuffer('image/jpeg', 90)
}

function drawWaves(pen: SKRSContext2D, top: number, colour: string) {
  pen.fillStyle = colour
  pen.beginPath()
  pen.moveTo(0, side)
  // The crest swings 7 above and below its height. That height also shifts the phase, so the far
  // and the near wave don't run parallel.
  for (let x = 0; x <= side; x += 4) pen.lineTo(x, top + Math.sin((x + top * 2) / 22) * 7)
  pen.lineTo(side, side)
  pen.fill()
}

function drawSail(pen: SKRSContext2D) {
  pen.fillStyle = '#ffffff'
  triangle(pen, [122, 58, 122, 146, 176, 146])
  triangle(pen, [112, 80, 112, 146, 74, 146])
  pen.fillStyle = '#7a4b34'
  triangle(pen, [66, 150, 184, 150, 125, 186])
}

function drawLighthouse(pen: SKRSContext2D) {
  pen.fillStyle = '#ffffff'
  pen.fillRect(104, 76, 32, 96)
  pen.fillStyle = '#d9503f'
  pen.fillRect(104, 96, 32, 18)
  pen.fillRect(104, 132, 32, 18)
  triangle(pen, [98, 76, 142, 76, 120, 50])
}

function triangle(pen: SKRSContext2D, [ax = 0, ay = 0, bx = 0, by = 0, cx = 0, cy = 0]: number[]) {
  pen.beginPath()
  pen.moveTo(ax, ay)
  pen.lineTo(bx, by)
  pen.lineTo(cx, cy)
  pen.fill()
}

/*
 * Paints a JPEG scene for a place from back to front: sky, sun and hills, then the water, then
 * what its kind puts in front. Nothing is random; id and number make a seed that picks colours and
 * shifts shapes, so the same place and number look the same again. The drawing functions share one
 * pen and leave their colours and widths on it, so each sets its own first.
 */
import { createCanvas, type SKRSContext2D } from '@napi-rs/canvas'
import { byKind, placeKind } from '../../../src/shared/placeKind'
import type { Place } from '../../places/places'
import { fontOf } from '../fonts'

const width = 900
const height = 600
const horizon = 330

/** Sky from top to bottom, sun, far hills, water. */
const hours = [
  { sky: ['#5ea9dd', '#cfeaf6'], sun: '#fffbe0', hills: '#6f9a92', water: ['#3f9bb0', '#1d5f78'] },
  { sky: ['#f08a5d', '#ffe0b0'], sun: '#fff1c9', hills: '#8a6f7d', water: ['#c98f7a', '#3f5878'] },
  { sky: ['#a9c6d2', '#eef4f3'], sun: '#ffffff', hills: '#9db4b4', water: ['#8fb3b8', '#4d7a86'] },
  { sky: ['#3d5a8f', '#f2a98b'], sun: '#ffd9a0', hills: '#4a4f72', water: ['#9a7f8f', '#2a3f60'] },
]
type Hour = (typeof hours)[number]

/** One of several pictures of a place. */
export function drawPlace(place: Pick<Place, 'id' | 'kind' | 'name'>, number: number): Buffer {
  // 13 leaves 1 when divided by 4, so successive numbers go through the four hours in turn: for id
  // 5, numbers 0 and 1 give seeds 35 and 48, hence hours 3 and 0. The seed has to be a whole
  // number from 0 up, as it picks from lists.
  const seed = place.id * 7 + number * 13
  const hour = hours[seed % hours.length]!
  const canvas = createCanvas(width, height)
  const pen = canvas.getContext('2d')
  drawSky(pen, hour, seed)
  drawWater(pen, hour)
  subjects[place.kind](pen, seed, place.name)
  return canvas.toBuffer('image/jpeg', 88)
}

type Subject = (pen: SKRSContext2D, seed: number, name: string) => void
const onlyWater: Subject = () => undefined
const house =
  (awning: string): Subject =>
  (pen, seed, name) =>
    drawHouse(pen, name, awning, seed)

/** What stands at the water. */
const subjects = byKind<Subject>({
  [placeKind.water]: onlyWater,
  [placeKind.spot]: drawRocks,
  [placeKind.fishingGround]: drawPond,
  [placeKind.bridge]: drawBridge,
  [placeKind.catch]: onlyWater,
  [placeKind.qualityStation]: onlyWater,
  [placeKind.levelStation]: onlyWater,
  [placeKind.tideStation]: house('#c4553d'),
  [placeKind.shop]: house('#2f6f8f'),
  [placeKind.market]: house('#c4553d'),
  [placeKind.marker]: onlyWater,
})

/**
 * Top and bottom are canvas coordinates and must match the area to be filled. It takes two colours
 * or more, since one alone would make the offset 0 / 0.
 */
function gradient(pen: SKRSContext2D, top: number, bottom: number, colours: string[]) {
  const fill = pen.createLinearGradient(0, top, 0, bottom)
  colours.forEach((colour, i) => {
    fill.addColorStop(i / (colours.length - 1), colour)
  })
  return fill
}

function drawSky(pen: SKRSContext2D, { sky, sun, hills }: Hour, seed: number) {
  pen.fillStyle = gradient(pen, 0, horizon, sky)
  pen.fillRect(0, 0, width, horizon)
  pen.fillStyle = sun
  pen.beginPath()
  // The centre lies at 239 at the lowest and the radius is 42, so the sun stays above the horizon.
  // An end angle of 7 is more than a full turn.
  pen.arc(160 + ((seed * 97) % 580), 150 + ((seed * 31) % 90), 42, 0, 7)
  pen.fill()
  for (const [height, alpha] of [
    [90, 0.45],
    [52, 0.8],
  ] as const) {
    pen.globalAlpha = alpha
    pen.fillStyle = hills
    pen.beginPath()
    pen.moveTo(0, horizon)
    for (let x = 0; x <= width; x += 6) {
      // The wave stays within 2.45 either way, so a range rises to at most about 1.5 times its
      // height, 135 pixels for 90; hollows are cut flat at the horizon. The height in the last
      // term keeps the two ranges out of step.
      const wave = Math.sin(x / 97 + seed) + Math.sin(x / 41 + seed * 2) * 0.45 + Math.sin(x / 210 + height)
      pen.lineTo(x, horizon - Math.max(0, height * (0.4 + wave * 0.45)))
    }
    pen.lineTo(width, horizon)
    pen.fill()
  }
  // Otherwise the water and what stands at it would be painted see-through.
  pen.globalAlpha = 1
}

function drawWater(pen: SKRSContext2D, { water }: Hour) {
  pen.fillStyle = gradient(pen, horizon, height, water)
  pen.fillRect(0, horizon, width, height - horizon)
  pen.strokeStyle = 'rgb(255 255 255 / 0.28)'
  for (let i = 0; i < 90; i++) {
    // The square crowds the ripples near the horizon, as distance does: y runs from 336 to about
    // 591.
    const y = horizon + 6 + ((i * i) / 90) * 2.9
    const x = (i * 379) % width
    pen.lineWidth = 1 + (y - horizon) / 120
    pen.beginPath()
    pen.moveTo(x, y)
    pen.quadraticCurveTo(x + 14 + i / 3, y - 3, x + 28 + i / 1.5, y)
    pen.stroke()
  }
}

function drawRocks(pen: SKRSContext2D, seed: number) {
  // At most 619, which leaves room for rod and line, 206 pixels to the right.
  const standing = 200 + ((seed * 71) % 420)
  for (let i = 0; i < 9; i++) {
    drawRock(
      pen,
      ((seed * 53 + i * 131) % (width + 100)) - 50,
      height - 20 + (i % 3) * 14,
      50 + ((seed + i * 37) % 80),
    )
  }
  // Painted over the other rocks, with its top at about 491, so that the feet at 496 stand on it.
  drawRock(pen, standing + 8, height - 20, 105)
  drawAngler(pen, standing, height - 104)
}

function drawRock(pen: SKRSContext2D, x: number, y: number, size: number) {
  pen.fillStyle = size % 2 ? '#5c5a55' : '#4a4a48'
  pen.beginPath()
  pen.moveTo(x - size, y + 40)
  pen.lineTo(x - size * 0.7, y - size * 0.5)
  pen.lineTo(x - size * 0.1, y - size * 0.85)
  pen.lineTo(x + size * 0.55, y - size * 0.55)
  pen.lineTo(x + size, y + 40)
  pen.fill()
  pen.fillStyle = 'rgb(255 255 255 / 0.14)'
  pen.beginPath()
  pen.moveTo(x - size * 0.7, y - size * 0.5)
  pen.lineTo(x - size * 0.1, y - size * 0.85)
  pen.lineTo(x - size * 0.05, y - size * 0.2)
  pen.fill()
}

/** Somebody with a rod, standing with his feet at this point. */
function drawAngler(pen: SKRSContext2D, x: number, y: number) {
  pen.fillStyle = '#26323a'
  pen.beginPath()
  pen.roundRect(x - 11, y - 74, 22, 42, 8)
  pen.roundRect(x - 10, y - 36, 8, 38, 3)
  pen.roundRect(x + 2, y - 36, 8, 38, 3)
  pen.arc(x, y - 84, 10, 0, 7)
  pen.fill()
  pen.fillStyle = '#e0b25a'
  pen.beginPath()
  pen.ellipse(x, y - 90, 19, 5, 0, 0, 7)
  pen.fill()
  pen.strokeStyle = '#26323a'
  pen.lineWidth = 2.5
  pen.beginPath()
  pen.moveTo(x + 6, y - 58)
  pen.quadraticCurveTo(x + 110, y - 180, x + 190, y - 188)
  pen.stroke()
  pen.lineWidth = 0.8
  pen.beginPath()
  // Has to start where the rod's curve ends.
  pen.moveTo(x + 190, y - 188)
  pen.lineTo(x + 206, y - 70)
  pen.stroke()
}

function drawPond(pen: SKRSContext2D, seed: number) {
  pen.fillStyle = '#6d8f52'
  pen.beginPath()
  pen.moveTo(0, horizon + 26)
  // The curve only goes half way to its control point: its middle lies at 339, so a strip of bank
  // shows there, too.
  pen.quadraticCurveTo(width / 2, horizon - 8, width, horizon + 26)
  pen.lineTo(width, horizon)
  pen.lineTo(0, horizon)
  pen.fill()
  pen.fillStyle = '#8a6a48'
  pen.fillRect(0, height - 96, width, 22)
  for (let x = 30; x < width; x += 120) pen.fillRect(x, height - 80, 12, 80)
  const umbrellas = ['#d9503f', '#2f8fa3', '#e6a63c', '#4f9a5c']
  for (let i = 0; i < 4; i++) {
    const x = 110 + i * 215 + ((seed * 17) % 60)
    pen.fillStyle = '#555b5e'
    pen.fillRect(x - 2, height - 215, 4, 120)
    pen.fillStyle = umbrellas[(i + seed) % umbrellas.length]!
    pen.beginPath()
    pen.ellipse(x, height - 205, 66, 30, 0, Math.PI, 0)
    pen.fill()
    if (i !== seed % 4) drawAngler(pen, x + 26, height - 95)
  }
}

function drawBridge(pen: SKRSContext2D) {
  pen.fillStyle = '#dfe3e4'
  pen.fillRect(0, horizon - 32, width, 16)
  for (const x of [230, 670]) {
    pen.fillRect(x - 9, horizon - 230, 18, 300)
    pen.strokeStyle = 'rgb(240 244 245 / 0.9)'
    pen.lineWidth = 2
    for (let i = -9; i <= 9; i++) {
      pen.beginPath()
      pen.moveTo(x, horizon - 220 + Math.abs(i) * 5)
      // Outer cables start lower on the pylon and reach 216 pixels to each side, so the two fans
      // almost meet in mid-span, at 446 and 454.
      pen.lineTo(x + i * 24, horizon - 30)
      pen.stroke()
    }
  }
  for (let x = 30; x < width; x += 110) pen.fillRect(x, horizon - 20, 10, 56)
}

function drawHouse(pen: SKRSContext2D, name: string, colour: string, seed: number) {
  pen.fillStyle = '#b9b2a4'
  pen.fillRect(0, height - 90, width, 90)
  pen.fillStyle = '#f1ece0'
  pen.fillRect(90, 170, width - 180, height - 260)
  pen.fillStyle = colour
  pen.fillRect(70, 150, width - 140, 92)
  pen.fillStyle = '#ffffff'
  pen.font = fontOf(54, 'Bold')
  pen.textAlign = 'center'
  pen.textBaseline = 'middle'
  // The last argument squeezes a long name into 700 pixels, which keeps it on the awning, 760
  // wide.
  pen.fillText(name, width / 2, 197, width - 200)
  for (const x of [130, 560]) {
    pen.fillStyle = '#a9c9d2'
    pen.fillRect(x, 290, 210, 120)
    pen.fillStyle = 'rgb(255 255 255 / 0.5)'
    pen.fillRect(x + 14, 302, 60, 96)
  }
  pen.fillStyle = '#7a5a40'
  pen.fillRect(395, 290, 110, height - 380)
  for (let i = 0; i < 12; i++) {
    pen.fillStyle = i % 2 ? '#ffffff' : colour
    pen.beginPath()
    // Lower halves only; a radius of 30 with centres 60 apart makes a closed fringe from 90 to
    // 810.
    pen.ellipse(120 + i * 60, 242, 30, 26, 0, 0, Math.PI)
    pen.fill()
  }
  const goods = ['#e6a63c', '#4f9a5c', '#2f8fa3', '#d9503f', '#8a6fb0', '#c9d3d8']
  // 3 is left out to keep the door free: its crate would cover 406 to 486, and the door spans 395
  // to 505.
  for (const i of [0, 1, 2, 4, 5, 6]) {
    pen.fillStyle = '#8a6a48'
    pen.fillRect(130 + i * 92, height - 150, 80, 60)
    for (let j = 0; j < 5; j++) {
      pen.fillStyle = goods[(i + seed) % goods.length]!
      pen.beginPath()
      pen.ellipse(145 + i * 92 + j * 13, height - 152 - (j % 2) * 8, 12, 8, 0.4, 0, 7)
      pen.fill()
    }
  }
}

/*
 * Paints the surfaces on which a caught fish is laid. Each painter covers the whole canvas,
 * whatever its size, and takes its chances from the dice it is given, so equal dice give an equal
 * ground. The list at the end is what layCatch picks from, before it draws the fish on top.
 */
import type { SKRSContext2D } from '@napi-rs/canvas'
import type { Dice } from '../../world/dice'

type Ground = (pen: SKRSContext2D, dice: Dice) => void

/**
 * A first coat under the scattered pieces, which leave gaps between them.
 */
function fill(pen: SKRSContext2D, colour: string) {
  pen.fillStyle = colour
  pen.fillRect(0, 0, pen.canvas.width, pen.canvas.height)
}

/**
 * Reaches 20 pixels past the edges, so that pieces are also cut by the border and no bare rim
 * remains.
 */
const somewhere = ({ canvas: { width, height } }: SKRSContext2D, dice: Dice) =>
  [dice.between(-20, width + 20), dice.between(-20, height + 20)] as const

const grass: Ground = (pen, dice) => {
  fill(pen, '#4c6b34')
  pen.lineCap = 'round'
  for (let i = 0; i < 5000; i++) {
    const [x, y] = somewhere(pen, dice)
    const [lean, tall] = [dice.between(-16, 16), dice.between(14, 44)]
    pen.strokeStyle = dice.pick(['#3d5a2a', '#5f8340', '#7a9b4f', '#8fae5e', '#56743a', '#a3a862'])
    pen.lineWidth = dice.between(1.5, 4)
    pen.beginPath()
    pen.moveTo(x, y)
    // The control point stays near the root, so a blade rises steeply and bends towards its tip.
    // With a lean of 10 and a height of 40 it lies 2 to the side and 24 up.
    pen.quadraticCurveTo(x + lean * 0.2, y - tall * 0.6, x + lean, y - tall)
    pen.stroke()
  }
}

const planks: Ground = (pen, dice) => {
  const { width, height } = pen.canvas
  const board = dice.between(105, 150)
  // Starts above the canvas, so the first board is cut at a random height. With boards of 120 and
  // an offset of 50 the tops are -50, 70, 190 and so on to 670 on a height of 720.
  for (let top = -dice.between(0, board); top < height; top += board) {
    pen.fillStyle = dice.pick(['#a58a68', '#9a7f5f', '#b0967a', '#927858'])
    pen.fillRect(0, top, width, board)
    for (let i = 0; i < 26; i++) {
      const y = top + dice.between(4, board - 4)
      pen.strokeStyle = `rgb(70 48 28 / ${dice.between(0.08, 0.3)})`
      pen.lineWidth = dice.between(0.8, 2.4)
      pen.beginPath()
      pen.moveTo(-10, y)
      pen.bezierCurveTo(
        width * 0.3,
        y + dice.between(-9, 9),
        width * 0.6,
        y + dice.between(-9, 9),
        width + 10,
        y,
      )
      pen.stroke()
    }
    // The dark gap comes after the grain, whose streaks can run into the last pixels of the board.
    pen.fillStyle = '#2b2118'
    pen.fillRect(0, top + board - 6, width, 6)
  }
}

/** Pebbles, the far ones first. */
const stones: Ground = (pen, dice) => {
  fill(pen, '#5d5a52')
  for (let i = 0; i < 900; i++) {
    const [x, y] = somewhere(pen, dice)
    const size = dice.between(10, 40)
    // Leaves room for the shifts below: the channels stay between 52 and 204.
    const tone = dice.whole(96, 178)
    // The bright centre sits up and to the left of the middle, which makes the pebble look round
    // and lit from there.
    const stone = pen.createRadialGradient(x - size * 0.3, y - size * 0.4, 0, x, y, size * 1.1)
    stone.addColorStop(0, `rgb(${tone + 26} ${tone + 22} ${tone + 12})`)
    stone.addColorStop(1, `rgb(${tone - 40} ${tone - 42} ${tone - 44})`)
    pen.fillStyle = stone
    pen.beginPath()
    // An end angle of 7 is more than a full turn, so the ellipse closes.
    pen.ellipse(x, y, size, size * dice.between(0.55, 0.9), dice.between(0, 3), 0, 7)
    pen.fill()
  }
}

const ice: Ground = (pen, dice) => {
  fill(pen, '#c9dbe4')
  for (let i = 0; i < 1500; i++) {
    const [x, y] = somewhere(pen, dice)
    const size = dice.between(8, 26)
    pen.fillStyle = `rgb(${dice.whole(205, 240)} 240 255 / ${dice.between(0.25, 0.8)})`
    pen.beginPath()
    for (let corner = 0; corner < 5; corner++) {
      // A fifth of a turn is about 1.257. Neighbouring corners stay at least 0.45 apart even when
      // they are shifted towards each other, so the outline of a piece never crosses itself.
      const angle = corner * 1.257 + dice.between(-0.4, 0.4)
      pen.lineTo(x + size * Math.cos(angle), y + size * Math.sin(angle))
    }
    pen.fill()
  }
}

/** Of a boat: painted, with knobs against slipping, and wet. */
const deck: Ground = (pen, dice) => {
  const { width, height } = pen.canvas
  fill(pen, dice.pick(['#7f98a3', '#8fa39a', '#a9b0ae']))
  for (let y = 0; y < height + 26; y += 26) {
    // Odd rows begin half a step in: knobs lie at 0, 26, 52 in the first row and at 13, 39, 65 in
    // the second.
    for (let x = (y / 26) % 2 ? 13 : 0; x < width + 26; x += 26) {
      pen.fillStyle = 'rgb(20 40 50 / 0.28)'
      // The dark patch lies 1 to the right and 2 lower than the light one painted over it, and
      // what still shows looks like the knob's shadow.
      pen.fillRect(x - 7, y - 1, 16, 6)
      pen.fillStyle = 'rgb(255 255 255 / 0.3)'
      pen.fillRect(x - 8, y - 3, 16, 5)
    }
  }
  for (let i = 0; i < 260; i++) {
    const [x, y] = somewhere(pen, dice)
    const size = dice.between(2, 9)
    pen.fillStyle = 'rgb(20 50 65 / 0.3)'
    pen.beginPath()
    pen.ellipse(x, y, size * 1.3, size, 0, 0, 7)
    pen.fill()
    pen.fillStyle = 'rgb(255 255 255 / 0.55)'
    pen.fillRect(x - size * 0.5, y - size * 0.5, size * 0.4, size * 0.3)
  }
}

/**
 * Adding or moving an entry can give existing numbers another ground.
 */
export const grounds = [grass, planks, stones, ice, deck]

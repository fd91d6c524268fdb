/*
 * Paints the random scenes of the training photos: a ground, things that are no fish, and the
 * light over them. drawGround has to come first, because it fills the canvas opaquely, and
 * shedLight last, so that its colours lie over the things as well as the ground. Each random
 * choice comes from the dice passed in, so a throw added or left out shifts what is drawn after
 * it.
 */
import type { SKRSContext2D } from '@napi-rs/canvas'
import type { Dice } from '../../server/world/dice'

/**
 * Red, green and blue. The parts may be fractions or leave 0 to 255, as neither anyColour nor
 * shadeOf limits them; CSS clamps such values.
 */
type Colour = number[]

const css = (colour: Colour, alpha = 1) => `rgb(${colour.join(' ')} / ${alpha})`

/** Mostly greyish, as the ground is. */
function anyColour(dice: Dice, strength = 30): Colour {
  // Red is the grey itself, and only green and blue stray from it; a higher strength gives more
  // vivid colours.
  const grey = dice.between(40, 225)
  return [grey, grey + dice.usual() * strength, grey + dice.usual() * strength]
}

function shadeOf(dice: Dice, colour: Colour, by: number): Colour {
  // One throw moves all three parts together and so changes the brightness; the smaller throw for
  // each part shifts the hue a little.
  const lighter = dice.usual() * by
  return colour.map(part => part + lighter + dice.usual() * by * 0.3)
}

/** Blades, pebbles, boards or tiles of any colour, from smooth to coarse. */
export function drawGround(pen: SKRSContext2D, dice: Dice) {
  const { width, height } = pen.canvas
  const colour = anyColour(dice)
  pen.fillStyle = css(colour)
  pen.fillRect(0, 0, width, height)
  // With a grain of 0 the shapes below get the very colour of the ground and vanish, which leaves
  // it plain.
  const grain = dice.happens(0.15) ? 0 : dice.between(3, 34)
  const size = dice.between(0.8, 5.5)
  const kind = dice.pick(['blades', 'pebbles', 'boards', 'tiles'])
  for (let i = 0; i < 170; i++) {
    const [x, y] = [dice.between(0, width), dice.between(0, height)]
    pen.fillStyle = css(shadeOf(dice, colour, grain), dice.between(0.4, 1))
    pen.beginPath()
    // Boards ignore x and cross the whole width. The ellipse ends at 7 radians, just over a full
    // turn of 6.28, so it is closed.
    if (kind === 'blades') pen.rect(x, y, size * 0.4, dice.between(1.5, 7))
    else if (kind === 'pebbles') pen.ellipse(x, y, size, size * dice.between(0.5, 1), 0, 0, 7)
    else if (kind === 'boards') pen.rect(0, y, width, dice.between(0.5, 3))
    else pen.rect(x, y, size, size)
    pen.fill()
  }
}

/** What a camera writes on its photos: some lines of letters, as one sees them from far off. */
function drawStamp(pen: SKRSContext2D, dice: Dice) {
  const { width, height } = pen.canvas
  const size = dice.between(4, 11)
  const [left, top] = [width * dice.between(0.02, 0.3), height * dice.between(0.04, 0.65)]
  pen.fillStyle = css(dice.happens(0.7) ? [255, 255, 255] : anyColour(dice, 90))
  for (let line = dice.whole(2, 5); line > 0; line--) {
    const end = left + width * dice.between(0.2, 0.7)
    // Letters are bars at most 0.4 of the size wide, and the steps between them are at least that
    // long, so they don't run into each other. At size 10 the lines lie 14 pixels apart.
    for (let x = left; x < end; x += size * dice.between(0.4, 0.8))
      pen.fillRect(x, top + line * size * 1.4, size * dice.between(0.1, 0.4), size * dice.between(0.5, 0.9))
  }
}

/** Anything but a fish: a stamp alone, or a few shapes, often before a horizon. */
export function drawStrangers(pen: SKRSContext2D, dice: Dice) {
  const { width, height } = pen.canvas
  // A stamp stands alone: the return skips horizon and shapes. The fill before it may be anything
  // from invisible to opaque, so the ground can show through.
  if (dice.happens(0.2)) {
    pen.fillStyle = css(anyColour(dice, 90), dice.between(0, 1))
    pen.fillRect(0, 0, width, height)
    return drawStamp(pen, dice)
  }
  if (dice.happens(0.4)) {
    pen.fillStyle = css(anyColour(dice, 60))
    // The rectangle reaches below the canvas, which cuts it off, so it fills everything under the
    // horizon.
    pen.fillRect(0, height * dice.between(0.3, 0.9), width, height)
  }
  for (let parts = dice.whole(1, 5); parts > 0; parts--) {
    const [x, y] = [width * dice.between(0.2, 0.8), height * dice.between(0.2, 0.8)]
    // Half the width and height, measured from the middle: a box with wide 68 is 136 pixels
    // across.
    const [wide, tall] = [dice.between(6, 68), dice.between(6, 52)]
    pen.fillStyle = css(anyColour(dice, 70))
    pen.beginPath()
    const kind = dice.pick(['round', 'box', 'jagged'])
    if (kind === 'round') pen.ellipse(x, y, wide, tall, dice.between(0, 3), 0, 7)
    else if (kind === 'box') pen.roundRect(x - wide, y - tall, wide * 2, tall * 2, dice.between(0, 15))
    else
      for (let corners = dice.whole(3, 8); corners > 0; corners--)
        pen.lineTo(x + dice.between(-wide, wide), y + dice.between(-tall, tall))
    pen.fill()
  }
}

/** Brighter and warmer from somewhere, darker away from there. */
export function shedLight(pen: SKRSContext2D, dice: Dice) {
  const { width, height } = pen.canvas
  const [x, y] = [dice.between(0, width), dice.between(0, height)]
  // Beyond its radius the gradient goes on with the colour of the last stop, so far corners get
  // the full darkening.
  const shine = pen.createRadialGradient(x, y, 0, x, y, width * dice.between(0.7, 1.2))
  shine.addColorStop(0, css([255, dice.between(205, 255), dice.between(130, 255)], dice.between(0, 0.32)))
  shine.addColorStop(
    1,
    css([dice.between(0, 60), dice.between(5, 60), dice.between(20, 70)], dice.between(0, 0.65)),
  )
  pen.fillStyle = shine
  pen.fillRect(0, 0, width, height)
  if (dice.happens(0.4)) tint(pen, dice)
}

/** Colours the whole picture as a lamp does, or the light after sunset. */
function tint(pen: SKRSContext2D, dice: Dice) {
  const lamp = [255, dice.between(140, 220), dice.between(30, 130)]
  const dusk = [dice.between(0, 30), dice.between(0, 40), dice.between(20, 80)]
  pen.fillStyle = css(dice.happens(0.5) ? lamp : dusk, dice.between(0.1, 0.4))
  pen.fillRect(0, 0, pen.canvas.width, pen.canvas.height)
}

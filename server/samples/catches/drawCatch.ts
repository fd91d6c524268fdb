/*
 * Paints a caught fish on a random ground under random light, either as a JPEG of its own or onto
 * a canvas that the caller brings. One set of dice, seeded with the number and the species, goes
 * through ground, fish and light in turn. An added, removed or moved roll therefore changes what
 * comes after it in existing pictures.
 */
import { createCanvas, Image, type SKRSContext2D } from '@napi-rs/canvas'
import { Dice } from '../../world/dice'
import { drawFish } from '../../world/fish/pictures/drawFish'
import { lookOf } from '../../world/fish/pictures/fishLooks'
import { grounds } from './grounds'

/** A fish on the ground, as whoever caught it takes its picture: always the same for the same number. */
export function drawCatch(speciesId: string, number: number): Buffer {
  const canvas = createCanvas(960, 720)
  layCatch(canvas.getContext('2d'), speciesId, number)
  return canvas.toBuffer('image/jpeg', 84)
}

/** Fills the whole canvas. */
export function layCatch(pen: SKRSContext2D, speciesId: string, number: number) {
  const dice = new Dice(number, Number(speciesId))
  const { width, height } = pen.canvas
  dice.pick(grounds)(pen, dice)
  const fish = new Image()
  // The height limits the fish only on wide canvases: 960 by 720 gives 936 and a side of about 655
  // to 749, while 480 by 640 gives 480 and 336 to 384.
  const side = Math.min(width, height * 1.3) * dice.between(0.7, 0.8)
  fish.src = Buffer.from(drawFish(lookOf(speciesId), Math.round(side), { onLand: true }))
  pen.save()
  // The origin moves to the middle of the fish, so that tilting and mirroring turn it in place.
  pen.translate(width * dice.between(0.48, 0.52), height * dice.between(0.46, 0.54))
  pen.rotate(dice.between(-0.12, 0.12))
  if (dice.happens(0.5)) pen.scale(-1, 1)
  pen.shadowColor = 'rgb(0 0 0 / 0.55)'
  pen.shadowBlur = side / 42
  // Canvas shadows ignore rotation and scaling, so the shadow falls downwards for a mirrored fish
  // too.
  pen.shadowOffsetX = side * dice.between(-0.015, 0.015)
  pen.shadowOffsetY = side * dice.between(0.011, 0.024)
  pen.drawImage(fish, -side / 2, -side / 2, side, side)
  // Drops the tilt and the shadow, which would otherwise shift the sheet of light and give it a
  // shadow as well.
  pen.restore()
  light(pen, dice)
}

/** Low sun, noon, clouds or a head lamp: from one corner, and darker towards the others. */
function light(pen: SKRSContext2D, dice: Dice) {
  const { width, height } = pen.canvas
  const [near, far] = dice.pick([
    ['rgb(255 214 140 / 0.28)', 'rgb(60 30 40 / 0.34)'],
    ['rgb(255 255 240 / 0.22)', 'rgb(20 30 40 / 0.2)'],
    ['rgb(225 235 245 / 0.14)', 'rgb(40 55 70 / 0.24)'],
    ['rgb(255 250 225 / 0.2)', 'rgb(5 10 25 / 0.62)'],
  ] as const)
  const [x, y] = [dice.between(0.1, 0.9) * width, dice.between(0, 0.6) * height]
  // Beyond this radius the far colour goes on, so corners further away are evenly dark. The sheet
  // is see-through and lies over fish and ground alike.
  const shine = pen.createRadialGradient(x, y, 0, x, y, width * 0.85)
  shine.addColorStop(0, near)
  shine.addColorStop(1, far)
  pen.fillStyle = shine
  pen.fillRect(0, 0, width, height)
}

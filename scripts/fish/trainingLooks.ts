import { type Canvas, createCanvas, Image } from '@napi-rs/canvas'
import { distances } from '../../server/fish/recognition/drawnFishOn'
import { looksOf } from '../../server/fish/recognition/looks'
import { shrink } from '../../server/fish/recognition/smallPicture'
import { Dice } from '../../server/world/dice'
import { drawFish } from '../../server/world/fish/pictures/drawFish'
import type { FishLook } from '../../server/world/fish/pictures/fishLook'
import { fishLooks } from '../../server/world/fish/pictures/fishLooks'
import type { Sample } from './learn'
import { drawGround, drawStrangers, shedLight } from './trainingScenes'

const photosOfSpecies = 120
const photosOfStrangers = 750
const inventedFish = 120
const photosOfInvented = 3

/** Of the drawn fish, and of the pictures on which it lies: small ones teach as much, and sooner. */
const fishSide = 260
const formats = [
  [168, 126],
  [168, 126],
  [126, 168],
  [146, 146],
] as const

/**
 * Photos of every species on grounds and in lights of this file's own, so that the catches of the sample world tell
 * honestly how well it has learnt. What is none of them is taught too: other things, other fish, and fish that
 * were laid the wrong way round.
 */
export function trainingLooks(): { ids: string[]; samples: Sample[] } {
  const known = Object.keys(fishLooks)
  const dice = new Dice(known.length)
  const samples: Sample[] = []
  const none = known.length
  known.forEach((id, answer) => {
    const fish = drawn(fishLooks[id]!)
    for (let i = 0; i < photosOfSpecies; i++) {
      const mirrored = dice.happens(0.5)
      const looks = photograph(dice, fish, mirrored)
      const right = mirrored ? 2 : 0
      if (looks.length === 0) continue
      samples.push({ look: looks[right]!, answer })
      samples.push({ look: looks[(right + dice.whole(1, 3)) % 4]!, answer: none })
    }
  })
  for (let i = 0; i < inventedFish; i++) {
    const fish = drawn(invent(dice))
    for (let j = 0; j < photosOfInvented; j++)
      for (const look of photograph(dice, fish, false).slice(0, 1)) samples.push({ look, answer: none })
  }
  for (let i = 0; i < photosOfStrangers; i++)
    for (const look of photograph(dice).slice(0, 2)) samples.push({ look, answer: none })
  return { ids: known, samples }
}

function drawn(look: FishLook): Canvas {
  const image = new Image()
  image.src = Buffer.from(drawFish(look, fishSide, { onLand: true }))
  const canvas = createCanvas(fishSide, fishSide)
  canvas.getContext('2d').drawImage(image, 0, 0)
  return canvas
}

/** The shape of one species in the colours of another, and marked as a third. */
function invent(dice: Dice): FishLook {
  const [shape, coat, marked] = [0, 1, 2].map(() => dice.pick(Object.values(fishLooks)))
  const { back, side, underside, fins } = coat!
  const depth = shape!.depth * dice.between(0.8, 1.25)
  return { ...shape!, depth, back, side, underside, fins, marks: marked!.marks }
}

function photograph(dice: Dice, fish?: Canvas, mirrored = false): Float32Array[] {
  const [width, height] = dice.pick(formats)
  const pen = createCanvas(width, height).getContext('2d')
  drawGround(pen, dice)
  if (fish) {
    const side = width * dice.between(0.7, 1.08)
    pen.save()
    pen.translate(width * dice.between(0.44, 0.56), height * dice.between(0.43, 0.57))
    pen.rotate(dice.between(-0.6, 0.6))
    if (mirrored) pen.scale(-1, 1)
    pen.shadowColor = `rgb(0 0 0 / ${dice.between(0, 0.6)})`
    pen.shadowBlur = 4
    pen.shadowOffsetX = dice.between(-3, 3)
    pen.shadowOffsetY = dice.between(1, 5)
    pen.drawImage(fish, -side / 2, -side / 2, side, side)
    pen.restore()
  } else drawStrangers(pen, dice)
  shedLight(pen, dice)
  return looksOf(shrink(pen.canvas), dice.pick(distances))
}

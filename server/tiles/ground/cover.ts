import { clamp } from '../../../src/base/numbers'
import { mix, step } from '../../world/smooth'
import { Field } from '../Field'
import { type TileFrame, toDegrees } from '../frame'
import { layered, noise } from '../noise'
import { townsOver } from '../town/density'
import { lotOf, type Quarter, quarterOf } from '../town/quarters'
import { blockUnder } from '../town/streets'
import { blend, type Colour, type Rgb, shine } from './colour'
import { crowns, farm, plot } from './pattern'
import { groundAt } from './relief'
import type { Terrain } from './terrain'

const path: Rgb = [150, 142, 116]
/** Rice, vegetables, orchards, earth, stubble, plastic. */
const crops: Rgb[] = [
  [98, 122, 62],
  [116, 136, 76],
  [82, 106, 58],
  [128, 134, 84],
  [146, 122, 92],
  [92, 114, 66],
  [150, 142, 100],
  [104, 128, 80],
  [176, 176, 168],
]
const meadow: Rgb = [112, 120, 84]
const soil: Rgb = [146, 128, 100]
const woodland: Rgb = [47, 68, 42]
const garden: Rgb = [92, 104, 78]

/** Each quarter's roofs, streets and trees mixed into one colour. */
const quarters: Record<Quarter, Rgb> = {
  park: [92, 112, 76],
  houses: [146, 130, 118],
  towers: [124, 124, 118],
  slabs: [142, 140, 132],
}

/** What covers a tile's land, read pixel by pixel along a row. */
export class LandCover {
  /** Red, green and blue as satellites see the region. */
  private readonly ground: Field[]
  private readonly town: Field
  /** Woods, meadows and fields change in patches of all sizes. */
  private readonly patch: Field
  private readonly fine: number
  /** 0 where the satellites' own colours say enough, 1 where woods, fields and towns have to be made up. */
  private readonly detail: number
  /** 0 where blocks of a town are smaller than a pixel. */
  private readonly blocks: number
  /** 0 where single fields are too small to see, 1 near by. */
  private readonly near: number
  /** How strongly single trees stand out. */
  private readonly trees: number
  /** Kept between the pixels of a tile, which are too many for a new one each. */
  private readonly made: Colour = { r: 0, g: 0, b: 0 }

  constructor(
    frame: TileFrame,
    private readonly terrain: Terrain,
  ) {
    const cell = clamp(2 ** Math.floor(Math.log2(4000 * frame.scale)), 2, 32)
    this.ground = ([0, 1, 2] as const).map(part =>
      Field.of(frame, cell, (x, y) => {
        const { lng, lat } = toDegrees({ x, y })
        return groundAt(lng, lat, part)
      }),
    )
    this.town = Field.of(frame, 8, townsOver(frame))
    const layers = clamp(Math.round(Math.log2(6000 * frame.scale)), 1, 8)
    this.patch = Field.of(frame, 4, (x, y) => layered(x / 3400 + 7, y / 3400, layers + 1, 0.72) * 2.4)
    this.blocks = step(1 / 150, 1 / 60, frame.scale)
    this.near = step(1 / 24, 1 / 9, frame.scale)
    this.trees = 0.5 * step(1 / 7, 1 / 3, frame.scale)
    this.detail = step(1 / 2048, 1 / 200, frame.scale) * 0.92
    this.fine = 2 ** Math.floor(Math.log2(frame.scale / 2))
  }

  toRow(py: number) {
    for (const field of this.ground) field.toRow(py)
    this.town.toRow(py)
    this.patch.toRow(py)
  }

  /** Writes the colour of a pixel over `x` and `y`; `light` is -1..1. */
  paint(px: number, x: number, y: number, light: number, out: Colour) {
    const speck = noise(x * this.fine, y * this.fine)
    const grain = noise(x * this.fine * 2.3, y * this.fine * 2.3)
    const low = this.terrain.low.at(px)
    const rise = this.terrain.height.at(px) - low
    out.r = this.ground[0]!.at(px) * 1.3 + 20
    out.g = this.ground[1]!.at(px) * 1.25 + 20
    out.b = this.ground[2]!.at(px) * 1.15 + 14
    // Deserts and snow keep their colour.
    const green = this.detail * step(0.9, 1.1, (1.04 * (out.g - 10)) / (out.r - 10)) * step(267, 163, out.r)
    if (green > 0) {
      const { made } = this
      this.grow(px, x, y, rise + low * 0.25, speck, grain)
      out.r = mix(out.r, made.r, green)
      out.g = mix(out.g, made.g, green)
      out.b = mix(out.b, made.b, green)
    }
    const density = this.town.at(px)
    const built = step(0.5, 0.78, density + speck * 0.12) * step(48, 30, rise + speck * 6)
    if (built > 0) this.build(x, y, density, built, speck, grain, out)
    shine(out, 1 + light * (0.42 - built * 0.28) + speck * 0.07 + grain * 0.07)
  }

  /** Green country: woods on the heights, fields on the flats. */
  private grow(px: number, x: number, y: number, height: number, speck: number, grain: number) {
    const { near, made } = this
    const patch = this.patch.at(px)
    const wood = step(-0.45, 0.75, patch * 1.1 + grain * 0.35 + step(-10, 90, height) * 1.3 - 0.55)
    const open = 1 - wood
    blend(made, meadow, 1)
    blend(made, soil, step(0.45, 1, speck * 0.5 - patch) * open)
    if (near > 0 && wood < 0.9) {
      const crop = plot(x, y)
      blend(made, crop < 0 ? path : crops[Math.floor(crop * crops.length)]!, near * 0.42)
    } else if (this.blocks > 0) {
      // Too far to see fields, near enough to see that they differ.
      shine(made, 1 + this.blocks * 0.12 * (farm(x, y) - 0.5))
    }
    blend(made, woodland, wood)
    shine(made, 1 + patch * 0.1)
    if (this.trees > 0 && wood > 0.3) shine(made, 1 + (crowns(x, y) - 0.45) * wood * this.trees)
  }

  /** Far away streets, roofs and trees make a pattern; near by they are drawn, and this is what lies between. */
  private build(
    x: number,
    y: number,
    density: number,
    built: number,
    speck: number,
    grain: number,
    out: Colour,
  ) {
    const { near, blocks, made } = this
    blend(made, quarters.slabs, 1)
    if (near < 1 && blocks > 0) {
      const { column, row } = blockUnder(x, y)
      const lot = lotOf(column, row)
      blend(made, quarters[quarterOf(density, lot)], blocks)
      shine(made, 1 + (lot - 0.5) * 0.16 * blocks)
    }
    shine(made, 1 + speck * 0.1 + grain * 0.16)
    blend(made, garden, mix(step(0.15, 0.7, -grain - speck * 0.3) * 0.35, 0.75, near))
    const share = built * mix(0.92, 0.7, near)
    out.r = mix(out.r, made.r, share)
    out.g = mix(out.g, made.g, share)
    out.b = mix(out.b, made.b, share)
  }
}

import { lotOf, type Quarter, quarterAt } from './buildings'
import type { TileFrame } from './frame'
import { toDegrees } from './frame'
import { chance, layered, noise } from './noise'
import { crowns, plot } from './pattern'
import { Field, mix, step } from './raster'
import { groundAt } from './relief'
import { blockUnder } from './streets'
import type { Terrain } from './terrain'
import { townsOver } from './towns'

export interface Colour {
  r: number
  g: number
  b: number
}

type Rgb = [r: number, g: number, b: number]

/** Of the paths between fields, then of fields: rice, vegetables, orchards, ploughed earth, stubble, plastic. */
const CROPS: Rgb[] = [
  [150, 142, 116],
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

const QUARTERS: Record<Quarter, Rgb> = {
  park: [92, 112, 76],
  halls: [156, 165, 168],
  houses: [146, 130, 118],
  towers: [124, 124, 118],
  slabs: [142, 140, 132],
}

/** What covers a tile's land, read pixel by pixel along a row. */
export class LandCover {
  private readonly ground: [Field, Field, Field]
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

  constructor(
    frame: TileFrame,
    private readonly terrain: Terrain,
  ) {
    const cell = Math.min(32, Math.max(2, 2 ** Math.floor(Math.log2(4000 * frame.scale))))
    const colour = (part: 0 | 1 | 2) =>
      Field.of(frame, cell, (x, y) => {
        const { lng, lat } = toDegrees({ x, y })
        return groundAt(lng, lat)[part]
      })
    this.ground = [colour(0), colour(1), colour(2)]
    this.town = Field.of(frame, 8, townsOver(frame))
    const layers = Math.max(1, Math.min(8, Math.round(Math.log2(6000 * frame.scale))))
    this.patch = Field.of(frame, 4, (x, y) => layered(x / 3400 + 7, y / 3400, layers + 1, 0.72) * 2.4)
    this.blocks = step(1 / 150, 1 / 60, frame.scale)
    this.near = step(1 / 24, 1 / 9, frame.scale)
    this.detail = step(1 / 2048, 1 / 200, frame.scale) * 0.92
    this.fine = 2 ** Math.floor(Math.log2(frame.scale / 2))
  }

  toRow(py: number) {
    for (const field of [...this.ground, this.town, this.patch]) field.toRow(py)
  }

  /** Writes the colour of a pixel over `x` and `y`; `light` is -1..1. */
  paint(px: number, x: number, y: number, light: number, out: Colour) {
    const low = this.terrain.low.at(px)
    const rise = this.terrain.height.at(px) - low
    const patch = this.patch.at(px)
    const speck = noise(x * this.fine, y * this.fine)
    const grain = noise(x * this.fine * 2.3, y * this.fine * 2.3)
    const [r, g, b] = [this.ground[0].at(px), this.ground[1].at(px), this.ground[2].at(px)]
    // Green country has woods on its heights and fields on its flats; deserts and snow keep their colour.
    const green = this.detail * step(0.9, 1.1, (g + 8) / (r + 8)) * step(190, 110, r)
    const high = step(-10, 90, rise + low * 0.25)
    const wood = step(-0.45, 0.75, patch * 1.1 + grain * 0.35 + high * 1.3 - 0.55)
    const near = this.near
    const tone =
      this.blocks *
      (1 - near) *
      (1 - wood) *
      16 *
      (chance(Math.floor(x / 190), Math.floor(y / 150), 15) - 0.5)
    const crop = near > 0 && wood < 0.9 ? plot(x, y) : 0.5
    const soil = step(0.45, 1.0, speck * 0.5 - patch) * (1 - wood)
    out.r = mix(r * 1.3 + 20, mix(mix(112, 146, soil), 47, wood) + patch * 9 + tone, green)
    out.g = mix(g * 1.25 + 20, mix(mix(120, 128, soil), 68, wood) + patch * 9 + tone * 0.8, green)
    out.b = mix(b * 1.15 + 14, mix(mix(84, 100, soil), 42, wood) + patch * 6 + tone * 0.5, green)
    if (near > 0 && wood < 0.9) {
      const share = near * green * (1 - wood) * (crop < 0 ? 0.45 : 0.5)
      const [fr, fg, fb] = CROPS[crop < 0 ? 0 : 1 + Math.floor(crop * (CROPS.length - 1))]!
      out.r = mix(out.r, fr, share)
      out.g = mix(out.g, fg, share)
      out.b = mix(out.b, fb, share)
    }
    if (near > 0.5 && wood > 0.3) {
      const crown = (crowns(x, y) - 0.45) * wood * 0.5
      out.r *= 1 + crown
      out.g *= 1 + crown
      out.b *= 1 + crown
    }
    const built = step(0.5, 0.78, this.town.at(px) + speck * 0.12 - step(12, 46, rise) * 1.2)
    if (built > 0) {
      // Far away streets, roofs and trees make a pattern; near by they are drawn, and this is what lies between.
      const [br, bg, bb] = this.townColour(x, y, this.town.at(px))
      const spot = 1 + speck * 0.1 + grain * 0.16
      const tree = mix(step(0.15, 0.7, -grain - speck * 0.3) * 0.35, 0.75 + patch * 0.2, near)
      const share = built * mix(0.92, 0.7, near)
      out.r = mix(out.r, mix(br * spot, 92, tree), share)
      out.g = mix(out.g, mix(bg * spot, 104, tree), share)
      out.b = mix(out.b, mix(bb * spot, 78, tree), share)
    }
    const shade = 1 + light * (0.42 - built * 0.28) + speck * 0.07 + grain * 0.07
    out.r *= shade
    out.g *= shade
    out.b *= shade
  }

  /** A whole quarter mixed into one colour; the farther away, the less single blocks stand out. */
  private townColour(x: number, y: number, density: number): Rgb {
    if (this.near === 1 || this.blocks === 0) return QUARTERS.slabs
    const { column, row } = blockUnder(x, y)
    const lot = lotOf(column, row)
    const [r, g, b] = QUARTERS[quarterAt({ x, y }, density, lot)]
    const tone = 1 + (lot - 0.5) * 0.16 * this.blocks
    const [r0, g0, b0] = QUARTERS.slabs
    return [mix(r0, r * tone, this.blocks), mix(g0, g * tone, this.blocks), mix(b0, b * tone, this.blocks)]
  }
}

import { clamp } from '../../../src/base/numbers'
import { step } from '../../world/smooth'
import { Field } from '../Field'
import type { TileFrame } from '../frame'
import { layered, noise } from '../noise'
import { blend, type Colour, type Rgb, shine } from './colour'
import type { NearLand } from './nearLand'
import { landShare } from './surroundings'
import type { Terrain } from './terrain'

const ocean: Rgb = [14, 44, 82]
const abyss: Rgb = [4, 18, 46]
const shelf: Rgb = [20, 60, 82]
const bay: Rgb = [50, 84, 88]
const silt: Rgb = [116, 120, 106]
const sand: Rgb = [112, 136, 122]

/** The look of a tile's sea: clear and dark over the deep, murky in bays and before river mouths. */
export class Sea {
  private readonly murk: Field
  /** How near the shore is, 0..1; missing where nobody would see it. */
  private readonly shore?: Field
  private readonly fine: number
  /** How much of the light ground by the shore can be seen: from afar nothing. */
  private readonly shallows: number
  /** 0 where waves are too small to see, 1 near by. */
  private readonly near: number

  constructor(
    frame: TileFrame,
    private readonly terrain: Terrain,
    land: NearLand,
  ) {
    const layers = clamp(Math.round(Math.log2(9000 * frame.scale) - 2), 1, 5)
    this.murk = Field.of(frame, 8, (x, y) => {
      const drift = layered(x / 9000, y / 7000, layers, 0.6)
      const enclosed = landShare(x, y)
      return enclosed * 1.25 + drift * 0.5 * step(0, 0.2, enclosed)
    })
    this.shallows = 0.5 * step(1 / 700, 1 / 60, frame.scale)
    this.shore = this.shallows > 0 ? land.around(110) : undefined
    this.near = step(1 / 24, 1 / 9, frame.scale)
    this.fine = 2 ** Math.floor(Math.log2(frame.scale / 3))
  }

  toRow(py: number) {
    this.murk.toRow(py)
    this.shore?.toRow(py)
  }

  paint(px: number, x: number, y: number, light: number, out: Colour) {
    const depth = Math.max(0, -this.terrain.low.at(px))
    const murk = this.murk.at(px) + step(60, 0, depth) * 0.25
    const shore = this.shore?.at(px) ?? 0
    const shoal = shore && step(0.02, 0.5, shore * (1 + noise(x / 160, y / 160) * 0.7))
    blend(out, ocean, 1)
    blend(out, abyss, step(100, 4200, depth))
    blend(out, shelf, step(220, 25, depth))
    blend(out, bay, step(0.02, 0.7, murk))
    blend(out, silt, step(0.3, 1.25, murk))
    blend(out, sand, shoal * this.shallows)
    shine(out, 1 + light * 0.3 * step(30, 200, depth) + this.waves(x, y))
  }

  /** Long crests before the wind, where they are wide enough to see. */
  private waves(x: number, y: number): number {
    const far = noise(x * this.fine, y * this.fine * 1.6) * 0.03
    if (this.near === 0) return far
    const crest =
      noise((x + y * 0.5) / 9, (y - x * 0.4) / 34) + noise((x + y * 0.7) / 4.3, (y - x * 0.5) / 15)
    return far + crest * 0.05 * this.near
  }
}

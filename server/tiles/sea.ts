import { landmarks } from '../world/landmarks'
import type { Colour } from './cover'
import { type TileFrame, toPlane } from './frame'
import { layered, noise } from './noise'
import { rafts } from './pattern'
import { Field, mix, step } from './raster'
import { landShare } from './surroundings'
import type { Terrain } from './terrain'

/** Units round a harbour that ships need. */
const PORT = 1900
const harbours = landmarks
  .filter(({ kind }) => kind === 'harbour' || kind === 'strait')
  .map(({ position }) => toPlane(position.lng, position.lat))

/** The look of a tile's sea: clear and dark over the deep, murky in bays and before river mouths. */
export class Sea {
  private readonly murk: Field
  /** Above a half where oysters grow: in quiet bays off the ships' ways. */
  private readonly quiet: Field
  private readonly fine: number
  /** How much of the light ground by the shore can be seen: from afar nothing. */
  private readonly shallows: number
  /** 0 where waves and rafts are too small to see, 1 near by. */
  private readonly near: number

  constructor(
    frame: TileFrame,
    private readonly terrain: Terrain,
    /** How near the shore is, 0..1. */
    private readonly shore: Field,
  ) {
    const layers = Math.max(1, Math.min(5, Math.round(Math.log2(9000 * frame.scale) - 2)))
    this.murk = Field.of(frame, 8, (x, y) => {
      const drift = layered(x / 9000, y / 7000, layers, 0.6)
      const enclosed = landShare(x, y)
      return enclosed * 1.25 + drift * 0.5 * step(0, 0.2, enclosed)
    })
    const ports = harbours.filter(harbour => frame.touches(harbour, PORT))
    this.quiet = Field.of(frame, 16, (x, y) =>
      landShare(x, y) > 0.7 || ports.some(port => Math.hypot(port.x - x, port.y - y) < PORT)
        ? 0
        : noise(x / 1300 + 3, y / 900) + 0.25,
    )
    this.shallows = 0.5 * step(1 / 700, 1 / 60, frame.scale)
    this.near = step(1 / 24, 1 / 9, frame.scale)
    this.fine = 2 ** Math.floor(Math.log2(frame.scale / 3))
  }

  toRow(py: number) {
    this.murk.toRow(py)
    this.quiet.toRow(py)
    this.shore.toRow(py)
  }

  paint(px: number, x: number, y: number, light: number, out: Colour) {
    const depth = Math.max(0, -this.terrain.low.at(px))
    const murk = this.murk.at(px) + step(60, 0, depth) * 0.25
    const deep = step(100, 4200, depth)
    const shelf = step(220, 25, depth)
    const shade = 1 + light * 0.3 * step(30, 200, depth) + this.waves(x, y)
    const shoal = this.shallows * step(0.02, 0.5, this.shore.at(px) * (1 + noise(x / 160, y / 160) * 0.7))
    const silt = step(0.3, 1.25, murk)
    const tint = step(0.02, 0.7, murk)
    const raft =
      this.near > 0 && this.quiet.at(px) > 0.5 && tint > 0.3 && shoal < 0.1
        ? this.near * rafts(x, y) * 0.5
        : 0
    out.r =
      shade * mix(mix(mix(mix(mix(mix(14, 4, deep), 20, shelf), 50, tint), 116, silt), 112, shoal), 38, raft)
    out.g =
      shade * mix(mix(mix(mix(mix(mix(44, 18, deep), 60, shelf), 84, tint), 120, silt), 136, shoal), 46, raft)
    out.b =
      shade * mix(mix(mix(mix(mix(mix(82, 46, deep), 82, shelf), 88, tint), 106, silt), 122, shoal), 44, raft)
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

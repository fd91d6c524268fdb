import type { SKRSContext2D } from '@napi-rs/canvas'
import { type Point, type TileFrame, world } from '../frame'
import { type Outline, Tracer } from './outline'
import { type Box, clipRings, type Ring, thinned } from './rings'
import { roughen, withCutCorners } from './roughen'

/** Units across the smallest sheet, on which shores get details between the data's points. */
const sheetSize = 8192
/** Tiles of a shifted system, and what is drawn beside them, reach this far over the border of their sheet. */
const overhang = 6000
/** Tiles from this width on are drawn from the whole. */
const far = 2 ** 19

const everywhere = { west: 0, north: 0, east: world, south: world }

/** Areas of the plane, to be filled or to have their shores drawn on any tile. */
export class Shapes {
  /** For far views; made when one of them first needs it. */
  private whole?: Outline
  private readonly sheets = new Map<string, Outline>()

  constructor(
    /** All of them, or those that may reach into a box. */
    private readonly rings: Ring[] | ((box: Box) => Ring[]),
    private readonly centre: Point,
    /** Borders along which the data were cut; they are no shores. */
    private readonly cuts: Box[] = [],
    /** Rings that lie inside others are holes, unless they merely overlap. */
    private readonly rule: 'evenodd' | 'nonzero' = 'evenodd',
  ) {}

  fill(pen: SKRSContext2D, frame: TileFrame) {
    this.with(pen, frame, ({ area }) => pen.fill(area, this.rule))
  }

  clip(pen: SKRSContext2D, frame: TileFrame) {
    this.with(pen, frame, ({ area }) => pen.clip(area, this.rule))
  }

  /** Draws along the shores, `width` pixels wide. */
  stroke(pen: SKRSContext2D, frame: TileFrame, width: number) {
    this.with(pen, frame, ({ shore }) => {
      pen.lineWidth = width / frame.scale
      pen.stroke(shore)
    })
  }

  private with(pen: SKRSContext2D, frame: TileFrame, draw: (outline: Outline) => void) {
    const outline = frame.width >= far ? this.wholeOutline() : this.sheetUnder(frame)
    frame.place(pen, outline.centre)
    draw(outline)
    pen.resetTransform()
  }

  private wholeOutline(): Outline {
    this.whole ??= this.outline(
      this.ringsIn(everywhere).map(ring => thinned(ring, 500)),
      this.centre,
      { detailed: false, slack: 500 },
    )
    return this.whole
  }

  /** A part of the plane with room for some tiles of the frame's size, made when one of them first needs it. */
  private sheetUnder(frame: TileFrame): Outline {
    const size = Math.max(sheetSize, 2 ** Math.ceil(Math.log2(frame.width)) * 4)
    const margin = Math.max(overhang, size / 4)
    const middle = frame.under(frame.size / 2, frame.size / 2)
    const column = Math.floor(middle.x / size)
    const row = Math.floor(middle.y / size)
    const key = `${size} ${column} ${row}`
    const known = this.sheets.get(key)
    if (known) return known
    const box = {
      west: column * size - margin,
      north: row * size - margin,
      east: (column + 1) * size + margin,
      south: (row + 1) * size + margin,
    }
    const slack = size / 8192
    const rings = clipRings(this.ringsIn(box), box).map(ring => thinned(ring, slack))
    const centre = { x: (column + 0.5) * size, y: (row + 0.5) * size }
    const sheet = this.outline(rings, centre, { detailed: size <= 2 * sheetSize, slack })
    if (this.sheets.size > 80) this.sheets.clear()
    this.sheets.set(key, sheet)
    return sheet
  }

  private ringsIn(box: Box): Ring[] {
    return typeof this.rings === 'function' ? this.rings(box) : this.rings
  }

  /** `slack`: units by which points may have been moved when the rings were thinned. */
  private outline(
    rings: Ring[],
    centre: Point,
    { detailed, slack }: { detailed: boolean; slack: number },
  ): Outline {
    const tracer = new Tracer(centre)
    for (const ring of detailed ? rings.map(withCutCorners) : rings) {
      tracer.start(ring[0]!, ring[1]!)
      for (let i = 0; i < ring.length; i += 2) {
        const next = (i + 2) % ring.length
        const [x1, y1, x2, y2] = [ring[i]!, ring[i + 1]!, ring[next]!, ring[next + 1]!]
        const cut = this.cuts.some(box => liesAlong([x1, y1, x2, y2], box, 30 + slack))
        if (detailed && !cut) roughen(x1, y1, x2, y2, tracer)
        tracer.to(x2, y2, !cut)
      }
      tracer.area.closePath()
    }
    return tracer
  }
}

function liesAlong(line: [number, number, number, number], { west, north, east, south }: Box, slack: number) {
  const [x1, y1, x2, y2] = line
  return (
    [west, east].some(x => Math.abs(x1 - x) < slack && Math.abs(x2 - x) < slack) ||
    [north, south].some(y => Math.abs(y1 - y) < slack && Math.abs(y2 - y) < slack)
  )
}

import { Path2D, type SKRSContext2D } from '@napi-rs/canvas'
import { convertCoordinates, type System } from '../../src/base/coordinates'
import { clamp } from '../../src/base/numbers'

/**
 * The plane all drawing happens on: Mercator, the whole world 2^25 units wide, y downwards. At 厦门 one unit is
 * about a metre, so sizes here read as metres.
 */
export const world = 2 ** 25

export interface Point {
  x: number
  y: number
}

export function toPlane(lng: number, lat: number): Point {
  const sin = clamp(Math.sin((lat * Math.PI) / 180), -0.9999, 0.9999)
  return {
    x: ((lng + 180) / 360) * world,
    y: (0.5 - Math.log((1 + sin) / (1 - sin)) / (4 * Math.PI)) * world,
  }
}

export function toDegrees({ x, y }: Point): { lng: number; lat: number } {
  const turn = Math.PI * (1 - (2 * y) / world)
  return { lng: (x / world) * 360 - 180, lat: (Math.atan(Math.sinh(turn)) * 180) / Math.PI }
}

/**
 * Where a tile lies on the plane. All data are WGS-84; a tile of a shifted system takes them from where they are
 * drawn there. Over one tile the shift is taken as linear, which is right to a fraction of a pixel.
 */
export class TileFrame {
  /** Pixels of a unit. */
  readonly scale: number

  private constructor(
    /** Pixels across the tile. */
    readonly size: number,
    /** Units across the tile. */
    readonly width: number,
    /** The plane at the tile's upper left corner, and how it moves on with each pixel to the right and down. */
    readonly origin: Point,
    readonly right: Point,
    readonly down: Point,
    /** How many years ago: towns were smaller then. */
    readonly yearsAgo = 0,
  ) {
    this.scale = size / width
  }

  static ofTile(z: number, tileX: number, tileY: number, system: System, yearsAgo = 0): TileFrame {
    const size = 512
    const width = world / 2 ** z
    const at = (u: number, v: number) =>
      fromSystem({ x: (tileX + u) * width, y: (tileY + v) * width }, system)
    const [middle, west, east, north, south] = [at(0.5, 0.5), at(0, 0.5), at(1, 0.5), at(0.5, 0), at(0.5, 1)]
    const right = { x: (east.x - west.x) / size, y: (east.y - west.y) / size }
    const down = { x: (south.x - north.x) / size, y: (south.y - north.y) / size }
    const origin = {
      x: middle.x - ((right.x + down.x) * size) / 2,
      y: middle.y - ((right.y + down.y) * size) / 2,
    }
    return new TileFrame(size, width, origin, right, down, yearsAgo)
  }

  /** The same ground with another number of pixels. */
  resized(size: number): TileFrame {
    const step = this.size / size
    const scaled = ({ x, y }: Point) => ({ x: x * step, y: y * step })
    return new TileFrame(size, this.width, this.origin, scaled(this.right), scaled(this.down), this.yearsAgo)
  }

  /** The ground up to `margin` pixels around the tile, with `size` pixels in all. */
  widened(size: number, margin: number): TileFrame {
    const origin = this.under(-margin, -margin)
    const wide = new TileFrame(
      this.size + 2 * margin,
      this.width * (1 + (2 * margin) / this.size),
      origin,
      this.right,
      this.down,
    )
    return wide.resized(size)
  }

  /** A square of the plane with `unit` units a pixel. */
  static around(centre: Point, size: number, unit: number): TileFrame {
    const half = (size * unit) / 2
    const origin = { x: centre.x - half, y: centre.y - half }
    return new TileFrame(size, size * unit, origin, { x: unit, y: 0 }, { x: 0, y: unit })
  }

  /** The plane under a pixel. */
  under(px: number, py: number): Point {
    const { origin, right, down } = this
    return { x: origin.x + px * right.x + py * down.x, y: origin.y + px * right.y + py * down.y }
  }

  /** The pixel over a point of the plane. */
  pixel({ x, y }: Point): Point {
    const { right, down, origin } = this
    const dx = x - origin.x
    const dy = y - origin.y
    const area = right.x * down.y - right.y * down.x
    return { x: (dx * down.y - dy * down.x) / area, y: (dy * right.x - dx * right.y) / area }
  }

  /** Some lines through points of the plane as a path of pixels. */
  pathOf(lines: readonly (readonly Point[])[]): Path2D {
    const path = new Path2D()
    for (const points of lines) this.trace(path, points)
    return path
  }

  /** Adds a line through points of the plane to a path of pixels. */
  trace(path: Path2D, points: readonly Point[]) {
    for (let i = 0; i < points.length; i++) {
      const { x, y } = this.pixel(points[i]!)
      if (i === 0) path.moveTo(x, y)
      else path.lineTo(x, y)
    }
  }

  /** Lets a canvas draw in units round `centre`, which keeps its single-precision numbers small. */
  place(canvas: SKRSContext2D, centre: Point) {
    const { right, down } = this
    const area = right.x * down.y - right.y * down.x
    const at = this.pixel(centre)
    canvas.setTransform(down.y / area, -right.y / area, -down.x / area, right.x / area, at.x, at.y)
  }

  /** Whether a thing that reaches this far round a point shows on the tile. */
  touches({ x, y }: Point, reach: number): boolean {
    const west = this.origin.x - reach
    const north = this.origin.y - reach
    const across = this.width + 2 * reach
    return x > west && x < west + across && y > north && y < north + across
  }
}

/** The zoom level whose tiles are as wide. */
export const zoomOf = ({ width }: { width: number }) => Math.round(Math.log2(world / width))

/** Where the point that a system shows at `point` truly lies. */
function fromSystem(point: Point, system: System): Point {
  if (system === 'wgs84') return point
  const { lat, lng } = convertCoordinates({ ...toDegrees(point), system }, 'wgs84')
  return toPlane(lng, lat)
}

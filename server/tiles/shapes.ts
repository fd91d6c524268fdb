import { Path2D, type SKRSContext2D } from '@napi-rs/canvas'
import type { FeatureCollection, MultiPolygon, Polygon, Position } from 'geojson'
import { type Point, type TileFrame, toPlane } from './frame'
import { chance } from './noise'

/** A closed line on the plane, x and y in turn. */
export type Ring = number[]

export interface Box {
  west: number
  north: number
  east: number
  south: number
}

export function ringsOf(collection: FeatureCollection<Polygon | MultiPolygon>): Ring[] {
  return collection.features.flatMap(({ geometry }) =>
    (geometry.type === 'Polygon' ? [geometry.coordinates] : geometry.coordinates).flatMap(polygon =>
      polygon.map(toRing),
    ),
  )
}

/** From longitudes and latitudes. */
export function toRing(positions: Position[]): Ring {
  const ring: Ring = []
  for (const [lng, lat] of positions) {
    const { x, y } = toPlane(lng!, lat!)
    ring.push(x, y)
  }
  return ring
}

/** Units across the smallest sheet, on which shores get details between the data's points. */
const SHEET = 8192
/** Tiles of a shifted system, and what is drawn beside them, reach this far over the border of their sheet. */
const MARGIN = 6000
/** Tiles from this width on are drawn from the whole. */
const FAR = 2 ** 19

interface Outline {
  /** In units round `centre`. */
  area: Path2D
  shore: Path2D
  centre: Point
}

/** Areas of the plane, to be filled or to have their shores drawn on any tile. */
export class Shapes {
  private readonly whole: Outline
  private readonly sheets = new Map<string, Outline>()

  constructor(
    private readonly rings: Ring[],
    centre: Point,
    /** Borders along which the data were cut; they are no shores. */
    private readonly cuts: Box[] = [],
  ) {
    this.whole = this.outline(
      rings.map(ring => thinned(ring, 500)),
      centre,
      false,
    )
  }

  fill(pen: SKRSContext2D, frame: TileFrame) {
    this.with(pen, frame, ({ area }) => pen.fill(area, 'evenodd'))
  }

  clip(pen: SKRSContext2D, frame: TileFrame) {
    this.with(pen, frame, ({ area }) => pen.clip(area, 'evenodd'))
  }

  /** Draws along the shores, `width` pixels wide. */
  stroke(pen: SKRSContext2D, frame: TileFrame, width: number) {
    this.with(pen, frame, ({ shore }) => {
      pen.lineWidth = width / frame.scale
      pen.stroke(shore)
    })
  }

  private with(pen: SKRSContext2D, frame: TileFrame, draw: (outline: Outline) => void) {
    const outline = frame.width >= FAR ? this.whole : this.sheetUnder(frame)
    frame.place(pen, outline.centre)
    draw(outline)
    pen.resetTransform()
  }

  /** A part of the plane with room for some tiles of the frame's size, made when one of them first needs it. */
  private sheetUnder(frame: TileFrame): Outline {
    const size = Math.max(SHEET, 2 ** Math.ceil(Math.log2(frame.width)) * 4)
    const margin = Math.max(MARGIN, size / 4)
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
    const rings = clipRings(this.rings, box).map(ring => thinned(ring, size / 8192))
    const centre = { x: (column + 0.5) * size, y: (row + 0.5) * size }
    const sheet = this.outline(rings, centre, size <= 2 * SHEET)
    if (this.sheets.size > 80) this.sheets.clear()
    this.sheets.set(key, sheet)
    return sheet
  }

  private outline(rings: Ring[], centre: Point, detailed: boolean): Outline {
    const tracer = new Tracer(centre)
    for (const ring of detailed ? rings.map(rounded) : rings) {
      tracer.start(ring[0]!, ring[1]!)
      for (let i = 0; i < ring.length; i += 2) {
        const next = (i + 2) % ring.length
        const [x1, y1, x2, y2] = [ring[i]!, ring[i + 1]!, ring[next]!, ring[next + 1]!]
        const cut = this.cuts.some(box => liesAlong(x1, y1, x2, y2, box))
        if (detailed && !cut) roughen(x1, y1, x2, y2, tracer)
        tracer.to(x2, y2, !cut)
      }
      tracer.area.closePath()
    }
    return tracer
  }
}

/** Draws an area and, where it has one, its shore. */
class Tracer implements Outline {
  readonly area = new Path2D()
  readonly shore = new Path2D()

  constructor(readonly centre: Point) {}

  start(x: number, y: number) {
    this.area.moveTo(x - this.centre.x, y - this.centre.y)
    this.shore.moveTo(x - this.centre.x, y - this.centre.y)
  }

  to(x: number, y: number, isShore = true) {
    this.area.lineTo(x - this.centre.x, y - this.centre.y)
    if (isShore) this.shore.lineTo(x - this.centre.x, y - this.centre.y)
    else this.shore.moveTo(x - this.centre.x, y - this.centre.y)
  }
}

/** Without points that lie closer to the one before than a view can show. */
function thinned(ring: Ring, least: number): Ring {
  const out: Ring = [ring[0]!, ring[1]!]
  for (let i = 2; i < ring.length; i += 2) {
    const [x, y] = [ring[i]!, ring[i + 1]!]
    const away = Math.abs(x - out[out.length - 2]!) + Math.abs(y - out[out.length - 1]!)
    if (away > least) out.push(x, y)
  }
  return out
}

/** Longer edges are quays and dikes, which people built straight. */
const LONGEST_NATURAL = 320

const isNatural = (x1: number, y1: number, x2: number, y2: number) =>
  Math.hypot(x2 - x1, y2 - y1) < LONGEST_NATURAL

/** The data's corners cut off, except where quays meet. */
function rounded(ring: Ring): Ring {
  const out: Ring = []
  const { length } = ring
  for (let i = 0; i < length; i += 2) {
    const [x, y] = [ring[i]!, ring[i + 1]!]
    const [beforeX, beforeY] = [ring[(i + length - 2) % length]!, ring[(i + length - 1) % length]!]
    const [afterX, afterY] = [ring[(i + 2) % length]!, ring[(i + 3) % length]!]
    if (isNatural(beforeX, beforeY, x, y) && isNatural(x, y, afterX, afterY)) {
      out.push(x + (beforeX - x) * 0.27, y + (beforeY - y) * 0.27)
      out.push(x + (afterX - x) * 0.27, y + (afterY - y) * 0.27)
    } else out.push(x, y)
  }
  return out
}

/** Points between the two ends of a natural shore: half-way ones moved aside, again and again. */
function roughen(x1: number, y1: number, x2: number, y2: number, tracer: Tracer) {
  const length = Math.hypot(x2 - x1, y2 - y1)
  if (length < 8 || length > LONGEST_NATURAL) return
  const aside = (chance(Math.round(x1 + x2), Math.round(y1 + y2), 5) - 0.5) * 0.36
  const x = (x1 + x2) / 2 + (y2 - y1) * aside
  const y = (y1 + y2) / 2 - (x2 - x1) * aside
  roughen(x1, y1, x, y, tracer)
  tracer.to(x, y)
  roughen(x, y, x2, y2, tracer)
}

const liesAlong = (x1: number, y1: number, x2: number, y2: number, { west, north, east, south }: Box) =>
  [west, east].some(x => Math.abs(x1 - x) < 30 && Math.abs(x2 - x) < 30) ||
  [north, south].some(y => Math.abs(y1 - y) < 30 && Math.abs(y2 - y) < 30)

/** What of the rings lies in the box. */
export function clipRings(rings: Ring[], { west, north, east, south }: Box): Ring[] {
  return rings.flatMap(ring => {
    const [first, last] = [bounds(ring, 0), bounds(ring, 1)]
    if (first.max < west || first.min > east || last.max < north || last.min > south) return []
    let rest = ring
    if (first.min < west) rest = cutAt(rest, 0, west, 1)
    if (first.max > east) rest = cutAt(rest, 0, east, -1)
    if (last.min < north) rest = cutAt(rest, 1, north, 1)
    if (last.max > south) rest = cutAt(rest, 1, south, -1)
    return rest.length >= 6 ? [rest] : []
  })
}

/** What of the rings lies outside the box. */
export function clipAround(rings: Ring[], { west, north, east, south }: Box): Ring[] {
  const far = Number.POSITIVE_INFINITY
  return [
    ...clipRings(rings, { west: -far, north: -far, east: far, south: north }),
    ...clipRings(rings, { west: -far, north: south, east: far, south: far }),
    ...clipRings(rings, { west: -far, north, east: west, south }),
    ...clipRings(rings, { west: east, north, east: far, south }),
  ]
}

function bounds(ring: Ring, axis: 0 | 1) {
  let min = Number.POSITIVE_INFINITY
  let max = Number.NEGATIVE_INFINITY
  for (let i = axis; i < ring.length; i += 2) {
    const value = ring[i]!
    if (value < min) min = value
    if (value > max) max = value
  }
  return { min, max }
}

/** The part of a ring beyond a line across an axis: towards greater values with `side` 1, smaller ones with -1. */
function cutAt(ring: Ring, axis: 0 | 1, line: number, side: 1 | -1): Ring {
  const out: Ring = []
  for (let i = 0; i < ring.length; i += 2) {
    const next = (i + 2) % ring.length
    const from = (ring[i + axis]! - line) * side
    const to = (ring[next + axis]! - line) * side
    if (from >= 0) out.push(ring[i]!, ring[i + 1]!)
    if (from >= 0 !== to >= 0) {
      const t = from / (from - to)
      out.push(ring[i]! + (ring[next]! - ring[i]!) * t, ring[i + 1]! + (ring[next + 1]! - ring[i + 1]!) * t)
    }
  }
  return out
}

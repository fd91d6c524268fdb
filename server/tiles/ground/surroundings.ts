/*
 * Tells how much land surrounds a point, from two blurred pictures of the land painted once, when
 * the module loads. A lookup tries the finer picture first, then the wider, coarser one, and gives
 * 0 beyond both. It paints nothing itself, but mixes the four nearest stored values.
 */
import { createCanvas } from '@napi-rs/canvas'
import { clamp } from '../../../src/base/numbers'
import { type Point, TileFrame, toPlane } from '../frame'
import { landOn } from './land'
import { blurred } from './nearLand'

/** How much of the surroundings is land, 0..1, as a picture read between its points. */
class LandShare {
  private readonly values: Float32Array
  private readonly origin: Point

  constructor(
    centre: Point,
    private readonly size: number,
    /** Units of a point. */
    private readonly unit: number,
    blur: number,
  ) {
    const frame = TileFrame.around(centre, size, unit)
    this.origin = frame.origin
    this.values = blurred(paint(frame), size, blur)
  }

  covers(x: number, y: number): boolean {
    const far = this.size * this.unit
    return x > this.origin.x && x < this.origin.x + far && y > this.origin.y && y < this.origin.y + far
  }

  at(x: number, y: number): number {
    const { size, values } = this
    // Values belong to the middles of their points, hence the half. The upper limit keeps the
    // right and lower neighbours inside the array: with size 512, u ends at 510.999, so column 511
    // is the last one read.
    const u = clamp((x - this.origin.x) / this.unit - 0.5, 0, size - 1.001)
    const v = clamp((y - this.origin.y) / this.unit - 0.5, 0, size - 1.001)
    const i = Math.floor(v) * size + Math.floor(u)
    const fx = u - Math.floor(u)
    const fy = v - Math.floor(v)
    const upper = values[i]! * (1 - fx) + values[i + 1]! * fx
    return upper * (1 - fy) + (values[i + size]! * (1 - fx) + values[i + size + 1]! * fx) * fy
  }
}

function paint(frame: TileFrame): Float32Array {
  const { size } = frame
  const canvas = createCanvas(size, size).getContext('2d')
  landOn(frame).fill(canvas, frame)
  const { data } = canvas.getImageData(0, 0, size, size)
  // Alpha alone is read: the canvas starts transparent, so what the fill covers is land, whatever
  // its colour.
  return Float32Array.from({ length: size * size }, (_, i) => data[i * 4 + 3]! / 255)
}

/**
 * 163,840 units across, against 2,688,000 for the region.
 */
const home = new LandShare(toPlane(118.3, 24.5), 512, 320, 3)
const region = new LandShare(toPlane(116, 30.5), 640, 4200, 1)

/** How enclosed a water lies: 0 on the open sea, above a half in bays and rivers. */
export function landShare(x: number, y: number): number {
  if (home.covers(x, y)) return home.at(x, y)
  return region.covers(x, y) ? region.at(x, y) : 0
}

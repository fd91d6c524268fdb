/*
 * Builds two paths from one walk along an outline: the whole area, and the parts of its border
 * that are shore.
 */
import { Path2D } from '@napi-rs/canvas'
import type { Point } from '../frame'

export interface Outline {
  /** In units round `centre`. */
  area: Path2D
  shore: Path2D
  centre: Point
}

/** Draws an area and, where it has one, its shore. */
export class Tracer implements Outline {
  readonly area = new Path2D()
  readonly shore = new Path2D()

  constructor(readonly centre: Point) {}

  start(x: number, y: number) {
    // Near 2^25 single precision steps by whole units, so points are kept relative to `centre`.
    this.area.moveTo(x - this.centre.x, y - this.centre.y)
    this.shore.moveTo(x - this.centre.x, y - this.centre.y)
  }

  to(x: number, y: number, isShore = true) {
    this.area.lineTo(x - this.centre.x, y - this.centre.y)
    // Other sides still move the shore's pen, or the next shore line would start from the wrong
    // corner.
    if (isShore) this.shore.lineTo(x - this.centre.x, y - this.centre.y)
    else this.shore.moveTo(x - this.centre.x, y - this.centre.y)
  }
}

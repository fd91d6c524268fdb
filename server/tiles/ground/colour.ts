/** Changed in place, since a tile has sixty thousand pixels. */
export interface Colour {
  r: number
  g: number
  b: number
}

export type Rgb = readonly [r: number, g: number, b: number]

/** Moves a colour towards another one by a share of 0..1. */
export function blend(colour: Colour, [r, g, b]: Rgb, share: number) {
  colour.r += (r - colour.r) * share
  colour.g += (g - colour.g) * share
  colour.b += (b - colour.b) * share
}

export function shine(colour: Colour, factor: number) {
  colour.r *= factor
  colour.g *= factor
  colour.b *= factor
}

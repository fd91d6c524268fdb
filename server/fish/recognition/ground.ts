import type { SmallPicture } from './smallPicture'

/** Of a photo's sides: so wide a frame shows the ground, and at most a tip of the fish. */
const frame = 0.12

/** A colour that changes evenly over the picture, as under a low sun: the factors of 1, x, y, x², xy and y². */
type Surface = number[]

const heightAt = (surface: Surface, x: number, y: number) =>
  surface[0]! +
  surface[1]! * x +
  surface[2]! * y +
  surface[3]! * x * x +
  surface[4]! * x * y +
  surface[5]! * y * y

/** What a ground's grain differs by at least, so that on a smooth one not everything stands out. */
const leastSpread = 0.0003

/**
 * How far each pixel's colour lies from that of the ground, which the picture's frame shows; counted in steps of
 * the ground's own grain.
 */
export function standingOut({ width, height, planes }: SmallPicture): Float32Array {
  const pixels = frameOf(width, height)
  const xOf = (pixel: number) => (2 * (pixel % width)) / width - 1
  const yOf = (pixel: number) => (2 * Math.floor(pixel / width)) / height - 1
  const trust = new Float32Array(pixels.length).fill(1)
  let surfaces: Surface[] = []
  let grain: number[][] = []
  const away = (plane: number, pixel: number) =>
    planes[plane]![pixel]! - heightAt(surfaces[plane]!, xOf(pixel), yOf(pixel))
  const distance = (pixel: number) => {
    const [a, b, c] = [away(0, pixel), away(1, pixel), away(2, pixel)]
    const [first, second, third] = grain as [number[], number[], number[]]
    const square =
      first[0]! * a * a +
      second[1]! * b * b +
      third[2]! * c * c +
      2 * (first[1]! * a * b + first[2]! * a * c + second[2]! * b * c)
    return Math.sqrt(Math.max(0, square))
  }
  // What lies far from the rest, such as a tail, counts less in each round.
  for (let round = 0; round < 4; round++) {
    surfaces = fitted(
      pixels.map(pixel => [xOf(pixel), yOf(pixel)]),
      planes.map(plane => pixels.map(pixel => plane[pixel]!)),
      trust,
    )
    grain = inverse(
      spreadOf(
        [0, 1, 2].map(plane => pixels.map(pixel => away(plane, pixel))),
        trust,
      ),
    )
    pixels.forEach((pixel, i) => {
      trust[i] = 1 / (1 + (distance(pixel) / 2.5) ** 4)
    })
  }
  return planes[0].map((_, pixel) => distance(pixel))
}

/** Every third pixel says enough. */
function frameOf(width: number, height: number): number[] {
  const edge = Math.round(Math.min(width, height) * frame)
  const pixels: number[] = []
  for (let y = 0; y < height; y++)
    for (let x = y % 3; x < width; x += 3)
      if (x < edge || y < edge || x >= width - edge || y >= height - edge) pixels.push(y * width + x)
  return pixels
}

/** The surfaces that come closest to each list of values. */
function fitted(places: number[][], lists: number[][], trust: Float32Array): Surface[] {
  const rows = Array.from({ length: 6 }, (_, i) => {
    const row = new Array<number>(6 + lists.length).fill(0)
    row[i] = 0.05 // Keeps a surface flat where the frame doesn't tell.
    return row
  })
  places.forEach(([x = 0, y = 0], at) => {
    const terms = [1, x, y, x * x, x * y, y * y]
    for (let i = 0; i < 6; i++) {
      const weighted = trust[at]! * terms[i]!
      for (let j = 0; j < 6; j++) rows[i]![j]! += weighted * terms[j]!
      for (let j = 0; j < lists.length; j++) rows[i]![6 + j]! += weighted * lists[j]![at]!
    }
  })
  const factors = eliminated(rows)
  return lists.map((_, list) => factors.map(row => row[list]!))
}

function spreadOf(lists: number[][], trust: Float32Array): number[][] {
  const total = trust.reduce((sum, each) => sum + each, 0)
  return lists.map((one, i) =>
    lists.map((other, j) => {
      let sum = 0
      for (let at = 0; at < one.length; at++) sum += trust[at]! * one[at]! * other[at]!
      return sum / total + (i === j ? leastSpread : 0)
    }),
  )
}

const inverse = (matrix: number[][]) =>
  eliminated(matrix.map((row, i) => [...row, ...matrix.map((_, j) => (i === j ? 1 : 0))]))

/** What stands right of the square part once that has become the identity; it must be positive definite. */
function eliminated(rows: number[][]): number[][] {
  rows.forEach((row, i) => {
    const pivot = row[i]!
    for (let k = 0; k < row.length; k++) row[k]! /= pivot
    for (const other of rows) {
      if (other === row) continue
      const factor = other[i]!
      for (let k = 0; k < row.length; k++) other[k]! -= factor * row[k]!
    }
  })
  return rows.map(row => row.slice(rows.length))
}

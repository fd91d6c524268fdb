import type { SmallPicture } from './smallPicture'

/** Width of the frame round a photo that shows the ground and at most a tip of the fish, as a share of its sides. */
const frame = 0.12

/** Least variance of a ground's colours: with less, everything would stand out on a smooth ground. */
const leastSpread = 0.0003

/** Pixels, with each of their colours in a list of its own. */
interface Pixels {
  /** -1 to 1 from edge to edge. */
  x: Float32Array
  y: Float32Array
  colours: Float32Array[]
}

interface Ground {
  surfaces: Surface[]
  /** How its colours vary together around the surfaces; the inverse of their covariance. */
  grain: number[][]
}

/** A colour that changes evenly over the picture, as under a low sun: the factors of 1, x, y, x², xy and y². */
type Surface = number[]

/**
 * How far each pixel's colour lies from that of the ground, which the picture's frame shows; counted in steps of
 * the ground's own grain.
 */
export function standingOut({ width, height, planes }: SmallPicture): Float32Array {
  const all = {
    x: planes[0].map((_, pixel) => (2 * (pixel % width)) / width - 1),
    y: planes[0].map((_, pixel) => (2 * Math.floor(pixel / width)) / height - 1),
    colours: planes,
  }
  const { surfaces, grain } = groundOf(inFrame(all, width, height))
  return lengths(differences(all, surfaces), grain)
}

/** Every third pixel says enough. */
function inFrame({ x, y, colours }: Pixels, width: number, height: number): Pixels {
  const edge = Math.round(Math.min(width, height) * frame)
  const chosen: number[] = []
  for (let row = 0; row < height; row++)
    for (let column = row % 3; column < width; column += 3)
      if (column < edge || row < edge || column >= width - edge || row >= height - edge)
        chosen.push(row * width + column)
  const choose = (values: Float32Array) => Float32Array.from(chosen, pixel => values[pixel]!)
  return { x: choose(x), y: choose(y), colours: colours.map(choose) }
}

/** What lies far from the rest, such as a tail, counts less in each round. */
function groundOf(pixels: Pixels): Ground {
  let trust = pixels.x.map(() => 1)
  let ground: Ground = { surfaces: [], grain: [] }
  for (let round = 0; round < 4; round++) {
    const surfaces = fitted(pixels, trust)
    const away = differences(pixels, surfaces)
    ground = { surfaces, grain: inverse(covariance(away, trust)) }
    trust = lengths(away, ground.grain).map(length => 1 / (1 + (length / 2.5) ** 4))
  }
  return ground
}

const differences = ({ x, y, colours }: Pixels, surfaces: Surface[]) =>
  colours.map((values, colour) => {
    const [one, byX, byY, byXX, byXY, byYY] = surfaces[colour] as [
      number,
      number,
      number,
      number,
      number,
      number,
    ]
    const found = new Float32Array(values.length)
    for (let i = 0; i < found.length; i++) {
      const [right, down] = [x[i]!, y[i]!]
      const expected = one + (byX + byXX * right + byXY * down) * right + (byY + byYY * down) * down
      found[i] = values[i]! - expected
    }
    return found
  })

/** Of differences in three colours, in steps of the grain. */
function lengths(differences: Float32Array[], grain: number[][]): Float32Array {
  const found = new Float32Array(differences[0]!.length)
  differences.forEach((one, i) => {
    differences.forEach((other, j) => {
      const factor = grain[i]![j]!
      for (let at = 0; at < found.length; at++) found[at]! += factor * one[at]! * other[at]!
    })
  })
  return found.map(square => Math.sqrt(Math.max(0, square)))
}

/** The surfaces that come closest to each colour. */
function fitted({ x, y, colours }: Pixels, trust: Float32Array): Surface[] {
  const terms = [
    x.map(() => 1),
    x,
    y,
    x.map(each => each * each),
    x.map((each, i) => each * y[i]!),
    y.map(each => each * each),
  ]
  const rows = terms.map((term, i) => [
    // A little more keeps a surface flat where the frame doesn't tell.
    ...terms.map((other, j) => weighted(term, other, trust) + (i === j ? 0.05 : 0)),
    ...colours.map(values => weighted(term, values, trust)),
  ])
  const factors = eliminated(rows)
  return colours.map((_, colour) => factors.map(row => row[colour]!))
}

function covariance(differences: Float32Array[], trust: Float32Array): number[][] {
  const total = trust.reduce((sum, each) => sum + each, 0)
  return differences.map((one, i) =>
    differences.map((other, j) => weighted(one, other, trust) / total + (i === j ? leastSpread : 0)),
  )
}

function weighted(one: Float32Array, other: Float32Array, trust: Float32Array): number {
  let sum = 0
  for (let i = 0; i < trust.length; i++) sum += trust[i]! * one[i]! * other[i]!
  return sum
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

import { standingOut } from './ground'
import type { SmallPicture } from './smallPicture'

/** What lies on the ground: its pixels, its middle and its longer axis. */
export interface Silhouette {
  /** 1 for each pixel of it. */
  mask: Float32Array
  x: number
  y: number
  /** Of the longer axis, in radians. */
  angle: number
  /** From end to end. */
  length: number
}

/** Share of all pixels that it takes at least. */
const smallest = 0.03

/**
 * The largest thing in a picture; nothing when there is none.
 * @param distance to the ground's colour, from which on a pixel belongs to something else
 */
export function findSilhouette(picture: SmallPicture, distance: number): Silhouette | undefined {
  const { width } = picture
  const far = standingOut(picture).map(value => (value > distance ? 1 : 0))
  const mask = withoutHoles(largest(asMostAround(far, width), width), width)
  const pixels = [...mask.keys()].filter(i => mask[i])
  if (pixels.length < mask.length * smallest || isScenery(mask, width)) return undefined
  const mean = (of: (x: number, y: number) => number) =>
    pixels.reduce((sum, i) => sum + of(i % width, Math.floor(i / width)), 0) / pixels.length
  const [x, y] = [mean(x => x), mean((_, y) => y)]
  const [xx, yy] = [mean(at => (at - x) ** 2), mean((_, at) => (at - y) ** 2)]
  const xy = mean((atX, atY) => (atX - x) * (atY - y))
  const angle = Math.atan2(2 * xy, xx - yy) / 2
  const along = pixels
    .map(i => ((i % width) - x) * Math.cos(angle) + (Math.floor(i / width) - y) * Math.sin(angle))
    .sort((a, b) => a - b)
  const [from, to] = [along[Math.floor(along.length * 0.01)]!, along[Math.floor(along.length * 0.99)]!]
  const middle = (from + to) / 2
  return {
    mask,
    x: x + middle * Math.cos(angle),
    y: y + middle * Math.sin(angle),
    angle,
    length: to - from,
  }
}

/** Hills, water and the like go on beyond the picture on both sides. */
function isScenery(mask: Float32Array, width: number): boolean {
  const rows = Array.from({ length: mask.length / width }, (_, y) => y * width)
  const columns = Array.from({ length: width }, (_, x) => x)
  const isTouched = (edge: number[]) => edge.some(i => mask[i])
  return (
    (isTouched(rows) && isTouched(rows.map(i => i + width - 1))) ||
    (isTouched(columns) && isTouched(columns.map(i => i + mask.length - width)))
  )
}

const isAtEdge = (i: number, { length }: Float32Array, width: number) =>
  i < width || i >= length - width || i % width === 0 || i % width === width - 1

/** Makes each pixel what most of its neighbours are, which removes blades of grass and the gaps between planks. */
function asMostAround(mask: Float32Array, width: number): Float32Array {
  const reach = 2
  const height = mask.length / width
  const rows = new Float32Array(mask.length)
  const around = new Float32Array(mask.length)
  for (let y = 0; y < height; y++)
    for (let x = 0; x < width; x++)
      for (let i = Math.max(0, x - reach); i <= Math.min(width - 1, x + reach); i++)
        rows[y * width + x]! += mask[y * width + i]!
  for (let y = 0; y < height; y++)
    for (let i = Math.max(0, y - reach); i <= Math.min(height - 1, y + reach); i++)
      for (let x = 0; x < width; x++) around[y * width + x]! += rows[i * width + x]!
  return around.map(count => (count > 12 ? 1 : 0))
}

/** The largest connected area. */
function largest(mask: Float32Array, width: number): Float32Array {
  const left = mask.slice()
  let best: number[] = []
  for (let i = 0; i < left.length; i++) {
    if (!left[i]) continue
    const part = spread(left, width, i)
    if (part.length > best.length) best = part
  }
  const only = new Float32Array(mask.length)
  for (const i of best) only[i] = 1
  return only
}

function withoutHoles(mask: Float32Array, width: number): Float32Array {
  const around = mask.map(value => 1 - value)
  for (let i = 0; i < around.length; i++) {
    if (around[i] && isAtEdge(i, around, width)) spread(around, width, i)
  }
  return mask.map((value, i) => Math.max(value, around[i]!))
}

/** Removes from `left` all pixels that are connected with one, and gives them. */
function spread(left: Float32Array, width: number, start: number): number[] {
  const found = [start]
  left[start] = 0
  for (let next = 0; next < found.length; next++) {
    const i = found[next]!
    for (const neighbour of [i - width, i + width, i % width ? i - 1 : -1, (i + 1) % width ? i + 1 : -1]) {
      if (!left[neighbour]) continue
      left[neighbour] = 0
      found.push(neighbour)
    }
  }
  return found
}

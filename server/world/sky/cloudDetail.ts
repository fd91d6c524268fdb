import { noise } from './noise'

/** Pixels */
const size = 512
/** Pixels of the largest billows, each next kind half as wide and high. */
const billow = 11

let billows: Float32Array | undefined

/** Reckoned once: from then on a pixel costs a look into the table. */
function makeBillows(): Float32Array {
  const table = new Float32Array(size * size)
  for (let y = 0; y < size; y++) {
    for (let x = 0; x < size; x++) {
      const kind = (share: number, seed: number) =>
        share * noise(x / billow / share, y / billow / share, 0.5, seed)
      table[y * size + x] = kind(1, 61) + kind(0.5, 62) + kind(0.25, 63)
    }
  }
  return table
}

/** Mirrored at its edges, the table goes on for ever without a seam. */
function mirrored(at: number): number {
  const within = Math.floor(at) & (2 * size - 1)
  return within < size ? within : 2 * size - 1 - within
}

/** How far clouds billow out at a pixel, about -1..1: what the coarse grid of the weather can't tell of their edges. */
export function cloudDetail(x: number, y: number): number {
  billows ??= makeBillows()
  return billows[mirrored(y) * size + mirrored(x)]!
}

/*
 * Packs a trained network into JSON and unpacks it again. The first call of learntNetwork reads
 * the file, and later ones share that same network, so nobody may change it.
 */
import { readFileSync } from 'node:fs'
import type { Layer, Network } from './network'

export const learntFile = new URL('../../world/fish/pictures/learntLooks.json', import.meta.url)

interface PackedLayer {
  /** A byte for each weight, in Base64, and what a step of these bytes is worth. */
  weights: string
  step: number
  biases: number[]
}

export function packed({ ids, hidden, output }: Network): string {
  const layer = ({ weights, biases }: Layer): PackedLayer => {
    // The largest weight becomes 127 or -127. If that is 0.254, a step is 0.002, and -0.1 is
    // stored as -50; rounding costs at most half a step.
    const step = weights.reduce((most, weight) => Math.max(most, Math.abs(weight)), 0) / 127
    const bytes = Int8Array.from(weights, weight => Math.round(weight / step))
    return {
      weights: Buffer.from(bytes.buffer).toString('base64'),
      step,
      biases: [...biases].map(bias => Number(bias.toFixed(4))),
    }
  }
  return `${JSON.stringify({ ids, hidden: layer(hidden), output: layer(output) })}\n`
}

let learnt: Network | undefined

/** Written by `scripts/fish/trainFish.ts`; read when the first photo comes. */
export function learntNetwork(): Network {
  learnt ??= unpacked(readFileSync(learntFile, 'utf8'))
  return learnt
}

function unpacked(text: string): Network {
  // Copying the buffer's elements restores the signs: byte 206 becomes -50 again.
  const layer = ({ weights, step, biases }: PackedLayer): Layer => ({
    weights: Float32Array.from(new Int8Array(Buffer.from(weights, 'base64')), byte => byte * step),
    biases: Float32Array.from(biases),
  })
  const { ids, hidden, output } = JSON.parse(text)
  return { ids, hidden: layer(hidden), output: layer(output) }
}

/** Two layers: looks become hidden features, and these a share of certainty for each species. */
export interface Network {
  /** Of the species, in the order of the outputs; the last output stands for all that is none of them. */
  ids: string[]
  hidden: Layer
  output: Layer
}

export interface Layer {
  /** One row of weights for each output. */
  weights: Float32Array
  biases: Float32Array
}

export function applyLayer({ weights, biases }: Layer, input: Float32Array): Float32Array {
  const output = new Float32Array(biases.length)
  for (let row = 0; row < output.length; row++)
    output[row] = biases[row]! + dot(weights, row * input.length, input)
  return output
}

/** Four sums side by side, as a processor need not wait for one to add to the next. Every layer's input fits. */
function dot(weights: Float32Array, start: number, input: Float32Array): number {
  let [a, b, c, d] = [0, 0, 0, 0]
  for (let i = 0; i < input.length; i += 4) {
    a += weights[start + i]! * input[i]!
    b += weights[start + i + 1]! * input[i + 1]!
    c += weights[start + i + 2]! * input[i + 2]!
    d += weights[start + i + 3]! * input[i + 3]!
  }
  return a + b + c + d
}

export const rectified = (values: Float32Array) => values.map(value => Math.max(0, value))

/** Shares that add up to 1. */
export function shares(values: Float32Array): Float32Array {
  const most = Math.max(...values)
  const powers = values.map(value => Math.exp(value - most))
  const sum = powers.reduce((total, power) => total + power, 0)
  return powers.map(power => power / sum)
}

export const judge = ({ hidden, output }: Network, look: Float32Array) =>
  shares(applyLayer(output, rectified(applyLayer(hidden, look))))

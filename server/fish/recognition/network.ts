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
  return biases.map((bias, row) => {
    let sum = bias
    const start = row * input.length
    for (let i = 0; i < input.length; i++) sum += weights[start + i]! * input[i]!
    return sum
  })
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

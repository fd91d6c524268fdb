import {
  applyLayer,
  type Layer,
  type Network,
  rectified,
  shares,
} from '../../server/fish/recognition/network'
import { Dice } from '../../server/world/dice'

export interface Sample {
  look: Float32Array
  /** The species' place among the ids, or behind the last for none of them. */
  answer: number
}

const features = 72
const rounds = 10
const firstStep = 0.018
/** After these the weights only waver, and where they end is chance: their mean is wrong less often. */
const unsteadyRounds = 6

/** Goes through the samples again and again, and after each one corrects the weights that misled. */
export function learn(samples: Sample[], ids: string[]): Network {
  const dice = new Dice(samples.length)
  const layer = (from: number, to: number): Layer => ({
    weights: Float32Array.from({ length: from * to }, () => (dice.usual() * 1.2) / Math.sqrt(from)),
    biases: new Float32Array(to),
  })
  const network = {
    ids,
    hidden: layer(samples[0]!.look.length, features),
    output: layer(features, ids.length + 1),
  }
  const steady = structuredClone(network)
  let known = 0
  for (let round = 0; round < rounds; round++) {
    const step = firstStep * (1 - round / rounds) + 0.0006
    const shuffled = samples.map(sample => ({ sample, at: dice.throw() })).sort((a, b) => a.at - b.at)
    shuffled.forEach(({ sample }, number) => {
      correct(network, sample, step)
      if (round < unsteadyRounds || number % 500 !== 0) return
      known++
      approach(steady.hidden, network.hidden, 1 / known)
      approach(steady.output, network.output, 1 / known)
    })
  }
  return steady
}

/** Moves a layer by this share of the way to another. */
function approach(layer: Layer, other: Layer, share: number) {
  for (const part of ['weights', 'biases'] as const)
    layer[part].forEach((value, i) => {
      layer[part][i] = value + (other[part][i]! - value) * share
    })
}

function correct({ hidden, output }: Network, { look, answer }: Sample, step: number) {
  const seen = applyLayer(hidden, look)
  const kept = rectified(seen)
  const errors = shares(applyLayer(output, kept))
  errors[answer]! -= 1
  const blame = new Float32Array(seen.length)
  errors.forEach((error, row) => {
    for (let i = 0; i < blame.length; i++) blame[i]! += error * output.weights[row * blame.length + i]!
  })
  move(output, kept, errors, step)
  move(
    hidden,
    look,
    blame.map((each, i) => (seen[i]! > 0 ? each : 0)),
    step,
  )
}

function move({ weights, biases }: Layer, input: Float32Array, errors: Float32Array, step: number) {
  errors.forEach((error, row) => {
    const by = step * error
    if (Math.abs(by) < 1e-7) return
    const start = row * input.length
    for (let i = 0; i < input.length; i++) weights[start + i]! -= by * input[i]!
    biases[row]! -= by
  })
}

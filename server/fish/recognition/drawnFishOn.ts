import { loadImage } from '@napi-rs/canvas'
import { meanOf } from '../../../src/base/numbers'
import { redrawn } from '../../pictures/redrawn'
import type { RecognisedFish } from '../fishService'
import { learntNetwork } from './learnt'
import { looksOfPhoto } from './looks'
import { judge } from './network'

/** As the phone sends a photo to have it named. Stored ones are larger, and the same photo shall get the same name. */
const longestSide = 1280
/** Least sum of all known species' scores: below it the photo more likely shows something else. */
const leastKnown = 0.5
/** Least score of the likeliest species: below it the name would be a guess. */
const leastSure = 0.35

/**
 * How far from the ground's colour a pixel must lie to belong to the fish: tried one after the other. A grey fish on grey
 * ground loses its tail in one of them, and with it its name; in all together it hardly does.
 */
export const distances = [1.9, 2.4, 3.1]

/** All species that the sample world draws, the one first that the photo shows most likely; none when it shows none. */
export async function drawnFishOn(photo: Uint8Array): Promise<RecognisedFish[]> {
  const picture = await loadImage(await redrawn(photo, { longer: longestSide }))
  const { ids } = learntNetwork()
  const scores = distances.map(distance => scoresOf(looksOfPhoto(picture, distance)))
  const found = ids
    .map((fishId, i) => ({ fishId, score: meanOf(scores.map(each => each[i]!)) }))
    .sort((a, b) => b.score - a.score)
  const known = found.reduce((sum, { score }) => sum + score, 0)
  return known < leastKnown || found[0]!.score < leastSure ? [] : found
}

/** Of each species, by that way to lay the silhouette which resembles a fish most. */
function scoresOf(looks: Float32Array[]): Float32Array {
  const network = learntNetwork()
  const none = network.ids.length
  const [best] = looks.map(look => judge(network, look)).sort((a, b) => a[none]! - b[none]!)
  return best ?? new Float32Array(none)
}

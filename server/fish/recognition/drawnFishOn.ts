import { loadImage } from '@napi-rs/canvas'
import { redrawn } from '../../pictures/redrawn'
import type { RecognisedFish } from '../fishService'
import { learntNetwork } from './learnt'
import { looksOfPhoto } from './looks'
import { judge } from './network'

/** More tells nothing new, and a photo of 25 megapixels would take 100 MB. */
const longestSide = 2048
/** Least sum of all known species' scores: below it the photo more likely shows something else. */
const leastKnown = 0.5
/** Least score of the likeliest species: below it the name would be a guess. */
const leastSure = 0.35

/** All species that the sample world draws, the one first that the photo shows most likely; none when it shows none. */
export async function drawnFishOn(photo: Uint8Array): Promise<RecognisedFish[]> {
  const picture = await loadImage(await redrawn(photo, { longer: longestSide }))
  const network = learntNetwork()
  const known = (judged: Float32Array) => 1 - judged[network.ids.length]!
  const [best] = looksOfPhoto(picture)
    .map(look => judge(network, look))
    .sort((a, b) => known(b) - known(a))
  if (!best || known(best) < leastKnown) return []
  const found = network.ids
    .map((fishId, i) => ({ fishId, score: best[i]! }))
    .sort((a, b) => b.score - a.score)
  return found[0]!.score < leastSure ? [] : found
}

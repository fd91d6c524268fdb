import { loadImage } from '@napi-rs/canvas'
import { meanOf } from '../../src/base/numbers'
import { refuse } from '../answers'
import { refuseOddFiles } from '../pictures/pictures'
import { speciesOfId } from '../world/fish/fish'
import { askFishService, type RecognisedFish } from './fishService'
import { learntNetwork } from './recognition/learnt'
import { looksOfPhoto } from './recognition/looks'
import { judge } from './recognition/network'

const mostCandidates = 3
const leastScore = 0.1
/** Least sum of all known species' scores: below it the photo more likely shows something else. */
const leastKnown = 0.5
/** Least score of the likeliest species: below it the name would be a guess. */
const leastSure = 0.35

/** As `likelyFish`, but a photo that it doesn't know is refused in words for the user. */
export async function recogniseFish(jpeg: Buffer): Promise<RecognisedFish[]> {
  const likely = await likelyFish(jpeg)
  return likely.length > 0 ? likely : refuse('没有认出是什么鱼，请换张照片再试。虾、蟹和贝类还不能识别')
}

/**
 * The species that a photo may show, the likeliest first; none when it doesn't know the photo. Knows the fish that the
 * sample world draws, or what an outside service knows.
 */
export async function likelyFish(jpeg: Buffer): Promise<RecognisedFish[]> {
  const found = (await askFishService(jpeg)) ?? (await compareWithDrawnFish(jpeg))
  return found.filter(({ score }) => score >= leastScore).slice(0, mostCandidates)
}

/** Least score with which a species counts as named, and isn't only offered: this halves the wrong names. */
const leastClear = 0.6

/** Of likely species, the one that a catch gets unless its angler says otherwise. A protected one he names himself. */
export const clearFish = ([best]: readonly RecognisedFish[]): string | undefined =>
  best && best.score >= leastClear && !speciesOfId(best.fishId)?.protection ? best.fishId : undefined

/**
 * How far from the ground's colour a pixel must lie to belong to the fish: tried one after the other. A grey fish on grey
 * ground loses its tail in one of them, and with it its name; in all together it hardly does.
 */
const distances = [1.9, 2.4, 3.1]

async function compareWithDrawnFish(jpeg: Buffer): Promise<RecognisedFish[]> {
  refuseOddFiles(jpeg)
  const picture = await loadImage(jpeg).catch(() => refuse('图片已损坏'))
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

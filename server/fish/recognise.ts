import { loadImage } from '@napi-rs/canvas'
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

async function compareWithDrawnFish(jpeg: Buffer): Promise<RecognisedFish[]> {
  refuseOddFiles(jpeg)
  const picture = await loadImage(jpeg).catch(() => refuse('图片已损坏'))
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

import { serverCode } from '../../src/shared/serverCode'
import { hasStampComment } from '../../src/shared/stampMark'
import { Refusal, refuse } from '../answers'
import type { DrawingOffice } from '../drawing/DrawingOffice'
import { type Pictures, refuseDamaged, refuseOddFiles } from '../pictures/pictures'
import { isDamaged, photoNumbers, speciesOn } from '../samples/album/phonePhotos'
import { speciesOfId } from '../world/fish/fish'
import { askFishService, leastScore, type RecognisedFish } from './fishService'

const mostCandidates = 3

/** As `likelyFish`, but a photo that it doesn't know is refused in words for the user. */
export async function recogniseFish(jpeg: Buffer, office?: DrawingOffice) {
  const found = await likelyFish(jpeg, office)
  return found.length > 0 ? found : refuse('没有认出是什么鱼，请换张照片再试。虾、蟹和贝类还不能识别')
}

/**
 * The species that a photo may show, the likeliest first; none when it doesn't know the photo. Knows the photos of the
 * sample album where somebody draws them, or what an outside service knows. That gets no photo which bears its place.
 */
async function likelyFish(jpeg: Buffer, office?: DrawingOffice): Promise<RecognisedFish[]> {
  const isStamped = await hasStampComment(new Blob([new Uint8Array(jpeg)]))
  const served = isStamped ? undefined : await askFishService(jpeg)
  return likely(served ?? (await findInAlbum(jpeg, office)))
}

const likely = (found: RecognisedFish[]) =>
  found.filter(({ score }) => score >= leastScore).slice(0, mostCandidates)

/**
 * The same for a stored photo, whose owner may still want to show it to nobody: one that bears its place goes to no
 * outside service. Nothing when there is no such photo.
 */
export async function likelyFishOn(
  address: string,
  pictures: Pictures,
  office?: DrawingOffice,
): Promise<RecognisedFish[] | undefined> {
  const stored = await pictures.read(address.replace('/files/', ''))
  const jpeg = stored && Buffer.from(stored)
  const find = pictures.isStamped(address) ? findInAlbum : likelyFish
  return jpeg && likely(await find(jpeg, office))
}

/** What a photo was refused with, when that warns of the fish on it. */
export const warningIn = (error: unknown) =>
  error instanceof Refusal && error.code === serverCode.dangerousFish ? error.message : undefined

/** Least score with which a species counts as named, and isn't only offered: this halves the wrong names. */
const leastClear = 0.6

/** Of likely species, the one that a catch gets unless its angler says otherwise. A protected one he names himself. */
export const clearFish = ([best]: readonly RecognisedFish[]): string | undefined =>
  best && best.score >= leastClear && !speciesOfId(best.fishId)?.protection ? best.fishId : undefined

/** Least likeness of two pictures with the same look. The same photo has 0.99 after it was shrunk, and no other has 0.9. */
const leastAlike = 0.98

let album: Promise<{ fishId: string; look: Float32Array }[]> | undefined

/** One after the other, as all at once would take half a gigabyte. */
async function drawAlbum(office: DrawingOffice) {
  const looks = []
  for (const number of photoNumbers) {
    const fishId = !isDamaged(number) && speciesOn(number)
    if (fishId) looks.push({ fishId, look: await office.draw(['albumLook', number]) })
  }
  return looks
}

async function findInAlbum(jpeg: Buffer, office?: DrawingOffice): Promise<RecognisedFish[]> {
  refuseOddFiles(jpeg)
  if (!office) return []
  const look = await office.draw(['photoLook', jpeg]).catch(refuseDamaged)
  album ??= drawAlbum(office).catch(error => {
    album = undefined
    throw error
  })
  return (await album)
    .map(({ fishId, look: known }) => ({
      fishId,
      score: look.reduce((sum, each, i) => sum + each * known[i]!, 0),
    }))
    .filter(({ score }) => score >= leastAlike)
}

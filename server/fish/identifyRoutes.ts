/*
 * Answers an uploaded photo with the species it may show. The bytes go from the upload to
 * recogniseFish, which ranks the species or refuses, and candidate then joins each result with its
 * species, article and picture path.
 */
import { rounded } from '../../src/base/numbers'
import type { ServerParts } from '../api'
import { fileOf } from '../pictures/pictureRoutes'
import { largestPicture } from '../pictures/pictures'
import { articleOn } from '../world/fish/encyclopedia'
import { speciesOfId } from '../world/fish/fish'
import { speciesPicturePath } from '../world/fish/pictures/fishPicture'
import type { RecognisedFish } from './fishService'
import { recogniseFish } from './recognise'

/** Names the fish on a photo. */
export function identifyRoutes({ api, albumPainter }: ServerParts) {
  // One of two sources is enough: a painter to compare with the album, or an outside service. An
  // empty FISH_SERVICE counts as none.
  api.get('/v1/fisherman/canIdentify', () => albumPainter !== undefined || Boolean(process.env.FISH_SERVICE))

  api.post(
    '/v1/fisherman/identify',
    { kind: 'recognition', mostBytes: largestPicture },
    async ({ request }) => {
      const photo = await fileOf(request)
      return (await recogniseFish(await photo.toBuffer(), albumPainter)).map(candidate)
    },
  )
}

function candidate({ fishId: id, score }: RecognisedFish) {
  // An id that speciesOfId doesn't know would throw in the next line, so recognition may only
  // return known ones.
  const species = speciesOfId(id)!
  const { name, scientificName } = species
  const pic = speciesPicturePath(species)
  const { order, family } = articleOn(id)
  return {
    id,
    fishId: id,
    score: rounded(score, 4),
    fishName: name,
    scientificName,
    fishImage: pic,
    imageBk: {
      id,
      name,
      scientificName,
      pic,
      classifyGang: '辐鳍鱼纲',
      classifyMu: order,
      classifyKe: family,
    },
  }
}

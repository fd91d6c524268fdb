/*
 * Builds the collection book anew for each request, from the list of catchable species, the user's
 * totals per species and the last catch known of each. The list of species leads, so a catch of a
 * species outside it shows up nowhere. Both halves of the book go through the same steps and
 * differ only in rarity.
 */
import type { ServerParts } from '../api'
import { catchableSpecies } from '../world/fish/fish'
import { speciesPicturePath } from '../world/fish/pictures/fishPicture'

/** Which species a user has caught, and which he still misses. */
export function collectionRoutes({ api, catches }: ServerParts) {
  api.get('/v1/catch/getFishCollectionBookData', { signedIn: true }, ({ user }) => {
    const own = catches.ownOf(user).perSpecies()
    const countOf = new Map(own.map(({ speciesId, total }) => [speciesId, total]))
    const seen = catches.lastOfSpecies()
    const listOf = (isRare: boolean) =>
      catchableSpecies
        .filter(species => Boolean(species.isRare) === isRare)
        .map(species => {
          const num = countOf.get(species.id) ?? 0
          // Only a species with no catch of the user's own gets an address: the district, or the
          // city where the district is missing or empty.
          const elsewhere = num === 0 ? seen.get(species.id) : undefined
          return {
            num,
            unlock: num > 0,
            recentAddress: elsewhere ? elsewhere.place?.district || elsewhere.city : null,
            fish: { id: species.id, fishName: species.name, fishImage: speciesPicturePath(species) },
          }
        })
    const [generalList, rarelList] = [listOf(false), listOf(true)]
    const caughtIn = (list: typeof generalList) => list.filter(({ unlock }) => unlock).length
    return {
      existFishNum: caughtIn(generalList),
      generalFishNum: generalList.length,
      rareFishNum: caughtIn(rarelList),
      generalList,
      rarelList,
    }
  })
}

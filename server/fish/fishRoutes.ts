/*
 * Serves the fish dictionary: the lists, the search, the page of a species and the shared catches
 * of it. The lists, the search and the page describe a fish by the same sized entry, so a field
 * added there reaches all three. The entry for other fish can be picked and found by name but has
 * no page, which is why it is added to some lists and refused elsewhere.
 */
import { fishCalled } from '../../src/shared/fishNames'
import { pageAnswer, refuse, seconds } from '../answers'
import type { ServerParts } from '../api'
import { articleOn, greatestWeight, localNamesOf } from '../world/fish/encyclopedia'
import { fishSpecies, speciesOfId } from '../world/fish/fish'
import { otherFish } from '../world/fish/otherFish'
import { speciesPicturePath } from '../world/fish/pictures/fishPicture'
import { largestLength, usualLength, usualWeight } from '../world/fish/sizes'
import type { Species } from '../world/fish/species'
import { speciesDetail } from './speciesDetail'

/** What most people look up first. */
const hot = ['101', '102', '103', '105', '201', '203', '301', '306']

const pageSize = 21

export function fishRoutes({ api, catches }: ServerParts) {
  api.get('/v1/catch/fishDictData', () => ({
    // The last one is for catches of all that the list lacks.
    hotList: [...hot, otherFish.id].map(id => sizedEntry(speciesOfId(id)!)),
    allList: fishSpecies.map(sizedEntry),
  }))

  api.get('/v1/catch/searchFish', ({ params }) => {
    const keyword = params.text('keyword')
    const namesOf = ({ id, name, scientificName }: Species) => [name, scientificName, ...localNamesOf(id)]
    // Other fish takes part in the search, so a name without a page of its own can still lead to
    // an entry. Without a keyword the answer is an empty list, not the whole dictionary.
    return keyword ? fishCalled(keyword, [...fishSpecies, otherFish], namesOf).map(sizedEntry) : []
  })

  api.get('/v1/catch/getFishDetail', ({ params }) => {
    const species = speciesOfId(params.text('fishId'))
    if (!species) refuse('暂无鱼种详情', 404)
    // The lookup by id knows other fish as well, since the hot list gets it that way, so it needs
    // a refusal of its own.
    if (species === otherFish) refuse('名录里没有的鱼都记作“其他鱼”，没有详情', 404)
    const fishCatchNum = catches.ofSpecies(species.id).count()
    // Where names coincide, the later part wins: the detail over the entry, and the count over
    // both.
    return { ...sizedEntry(species), ...speciesDetail(species), fishCatchNum }
  })

  api.post('/v1/catch/friendsCatchFishPage', ({ params }) => {
    const shared = catches.ofSpecies(params.text('fishId') ?? '')
    const current = params.page()
    const records = shared.list({ page: current, size: pageSize }).map(caught => ({
      id: String(caught.id),
      fishPic: caught.photos[0] ?? '',
      fishTime: seconds(caught.fishTime),
      createTime: seconds(caught.createdAt),
    }))
    // The total covers all shared catches of the species, not just this page, and comes from the
    // same selection as the number on its page.
    return pageAnswer(records, { current, size: pageSize, total: shared.count() })
  })
}

function entry(species: Species) {
  const { order, family } = articleOn(species.id)
  return {
    id: species.id,
    fishId: species.id,
    fishName: species.name,
    fishImage: speciesPicturePath(species),
    classifyMu: order,
    classifyKe: family,
    localCommonNames: localNamesOf(species.id).join(','),
    protectedAnimal: species.protection ? '是' : '否',
    hasPage: species !== otherFish,
  }
}

/** With the measures of a usual fish, and how far a form lets those of a large one go. */
export function sizedEntry(species: Species) {
  const { longest } = articleOn(species.id)
  // A length from the article goes before the one worked out elsewhere. Unknown measures become
  // null, because JSON would drop an undefined field altogether.
  return {
    ...entry(species),
    fishLength: usualLength(species.id) ?? null,
    fishWeight: usualWeight(species.id) ?? null,
    maximumLength: longest ?? largestLength(species.id) ?? null,
    maximumWeight: greatestWeight(species.id) ?? null,
  }
}

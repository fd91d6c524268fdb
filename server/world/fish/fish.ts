import { freshwaterFish } from './freshwaterFish'
import { otherFish } from './otherFish'
import { seaFish } from './seaFish'
import type { FishingMethod, Species } from './species'

export const fishSpecies: readonly Species[] = [...freshwaterFish, ...seaFish]

/** What may be caught: nobody shall want to catch a protected one. */
export const catchableSpecies = fishSpecies.filter(({ protection }) => !protection)

export const protectedSpecies = fishSpecies.filter(({ protection }) => protection)

/** Also of a catch whose fish has no page. */
export const speciesOfId = (id: string | undefined) =>
  [...fishSpecies, otherFish].find(each => each.id === id)

export const isSeaFish = (species: Species) => seaFish.includes(species)

const adviceOf = { t: 'float', l: 'lure', h: 'sea' } as const

export const speciesOfMethod = (method: FishingMethod) =>
  catchableSpecies.filter(species => species[adviceOf[method]] !== undefined)

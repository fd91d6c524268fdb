import { midnightOf } from '../../src/base/chinaTime'
import type { Wgs84 } from '../../src/base/coordinates'
import { placeKind } from '../../src/common/placeKind'
import type { ServerParts } from '../api'
import { placeAt } from '../catches/placeAt'
import { lately, type Selection } from '../catches/Selection'
import { type BiteSituation, biteSituation, inWater } from '../world/bite/biteAdvice'
import { isSeaFish, speciesOfId } from '../world/fish/fish'
import type { Species } from '../world/fish/species'
import { waterAt } from '../world/geography/waterAt'
import { skyAt } from '../world/sky/sky'
import { nearestFirst } from './placeAnswers'
import type { Place } from './places'

type Parts = Pick<ServerParts, 'catches' | 'places'>

const [crucianCarp, blackSeabream] = [speciesOfId('101')!, speciesOfId('301')!]

/** They live nearly everywhere; in warm water, 黄鳍鲷 takes the place of 黑鲷. */
function usualSeaFish(position: Wgs84, day: string): Species {
  const { waterTemperature } = skyAt(position, new Date(midnightOf(day)))
  return speciesOfId(inWater(blackSeabream, waterTemperature, ['301', '303']))!
}

const mostCaught = (caught: Selection) => speciesOfId(caught.perSpecies(lately)[0]?.speciesId)

/** Whom an angler is after who names no fish: what is caught there most. */
export function mainFish({ catches }: Parts, spot: Place, day: string): Species {
  const usual = () => (waterAt(spot.position) ? crucianCarp : usualSeaFish(spot.position, day))
  return mostCaught(catches.atPlace(spot.id)) ?? usual()
}

function biteOf(species: Species, place: Wgs84, day: string): BiteSituation {
  return biteSituation({ place, day, species, method: isSeaFish(species) ? 'h' : 't' })
}

export const biteAtSpot = (parts: Parts, spot: Place, day: string) =>
  biteOf(mainFish(parts, spot, day), spot.position, day)

/** Metres that a spot speaks for. */
const reach = 10_000

function nearestSpot({ places }: Parts, position: Wgs84, isMeant: (spot: Place) => boolean) {
  const near = places.around(position, reach).filter(({ kind }) => kind === placeKind.spot)
  return nearestFirst(near, position).find(isMeant)
}

/** At a tide station it is as at the nearest spot by the sea. */
export function biteAtShore(parts: Parts, position: Wgs84, day: string): BiteSituation {
  const spot = nearestSpot(parts, position, each => isSeaFish(mainFish(parts, each, day)))
  return spot ? biteAtSpot(parts, spot, day) : biteOf(usualSeaFish(position, day), position, day)
}

/** On a lake or river it is as at the nearest of its spots. */
export function biteOnWater(parts: Parts, waterId: number, position: Wgs84, day: string): BiteSituation {
  const { places, catches } = parts
  const spot = nearestSpot(parts, position, each => placeAt(places, each.position).waterId === waterId)
  if (spot) return biteAtSpot(parts, spot, day)
  return biteOf(mostCaught(catches.atWater(waterId)) ?? crucianCarp, position, day)
}

import { dayOf, midnightOf } from '../../src/base/chinaTime'
import type { Wgs84 } from '../../src/base/coordinates'
import { placeKind } from '../../src/shared/placeKind'
import type { ServerParts } from '../api'
import { lately, type Selection } from '../catches/Selection'
import { inWater } from '../world/bite/biteAdvice'
import { type BiteSituation, biteSituation } from '../world/bite/biteSituation'
import { catchableSpecies, isSeaFish, speciesOfId } from '../world/fish/fish'
import type { Species } from '../world/fish/species'
import { isClosed } from '../world/geography/banZones'
import { isByTheSea } from '../world/geography/openSea'
import { waterAt } from '../world/geography/waterAt'
import type { Lake, River } from '../world/geography/waters'
import { usualWaterTemperature, winterWaterTemperature } from '../world/sky/climate'
import type { Sky } from '../world/sky/Sky'
import { nearestFirst } from './placeAnswers'
import { isShut, type Place } from './places'

type Parts = Pick<ServerParts, 'catches' | 'places'>

const crucianCarp = speciesOfId('101')!
const [blackSeabream, yellowfinSeabream] = [speciesOfId('301')!, speciesOfId('303')!]

/** 黑鲷 lives along the whole coast; in warm water 黄鳍鲷 takes its place, where it survives the winter. */
function usualSeaFish(position: Wgs84, day: string): Species {
  if (winterWaterTemperature(position) < yellowfinSeabream.warmth[0]) return blackSeabream
  const water = usualWaterTemperature(position, new Date(midnightOf(day)))
  return inWater(blackSeabream, water, [blackSeabream, yellowfinSeabream])
}

/** Metres of coast, to each side, along which the sea has the same fish. */
const reach = 10_000

/** Metres between two marks on the same pond. */
const pond = 300

type Water = Lake | River | 'sea'

/** Missing at a pond, and at all other water that no map names. */
const waterOf = (position: Wgs84): Water | undefined =>
  waterAt(position) ?? (isByTheSea(position) ? 'sea' : undefined)

const spotsByTheSea = ({ places }: Parts, around: Wgs84): Place[] =>
  places
    .around(around, reach)
    .filter(({ kind, position }) => kind === placeKind.spot && waterOf(position) === 'sea')

/** Most caught first. Today's catches do not count, so that today's best hours stay as they were told. */
function caughtIn({ catches }: Parts, selections: Selection[]): Species[] {
  const today = dayOf(catches.now())
  const totals = new Map<string, number>()
  for (const { speciesId, days } of selections.flatMap(each => each.perSpecies(lately))) {
    const before = days.filter(({ day }) => day < today).reduce((sum, { count }) => sum + count, 0)
    if (before > 0) totals.set(speciesId, (totals.get(speciesId) ?? 0) + before)
  }
  return [...totals]
    .sort(([idA, a], [idB, b]) => b - a || idA.localeCompare(idB))
    .flatMap(([id]) => catchableSpecies.find(each => each.id === id) ?? [])
}

/**
 * The fish that an angler means who names none: the one that is caught most in the whole water or pond, or by the sea
 * along the coast around. So all places there speak of the same one.
 */
export function mainFish(parts: Parts, position: Wgs84, day: string, water = waterOf(position)): Species {
  const { catches, places } = parts
  const caughtAt = (spots: Place[]) =>
    caughtIn(
      parts,
      spots.map(({ id }) => catches.atPlace(id)),
    )
  if (water === 'sea')
    return caughtAt(spotsByTheSea(parts, position)).find(isSeaFish) ?? usualSeaFish(position, day)
  const caught = water
    ? caughtIn(parts, [catches.atWater(water.id)])
    : caughtAt(places.around(position, pond)).filter(species => !isSeaFish(species))
  return caught[0] ?? crucianCarp
}

interface Visit {
  sky: Sky
  /** Of China, yyyy-MM-dd. */
  day: string
  /** Missing when all of the day is spoken of. */
  now?: Date
}

/** How the main fish bites under this sky; whether one may fish there has to be asked first. */
export function biteAt(parts: Parts, visit: Visit, water?: Water): BiteSituation | undefined {
  const species = mainFish(parts, visit.sky.place, visit.day, water)
  return biteSituation({ ...visit, species, method: isSeaFish(species) ? 'h' : 't' })
}

/** What is known of the present day at a place. */
export interface Today {
  now: Date
  /** Of China, yyyy-MM-dd. */
  day: string
  sky?: Sky
  /** Else nobody may fish there, and needs no warning for it. */
  isOpen: boolean
  /** Missing where nobody may fish, and where nobody knows the weather. */
  bite?: BiteSituation
}

export async function todayAt(
  parts: Parts & Pick<ServerParts, 'nature'>,
  position: Wgs84,
  time: number,
  water?: Lake | River,
): Promise<Today> {
  const [now, day] = [new Date(time), dayOf(time)]
  const sky = await parts.nature.sky(water ? biteMark(water, position) : position)
  const isOpen = !isClosed(position, day)
  return { now, day, sky, isOpen, bite: sky && isOpen ? biteAt(parts, { sky, day, now }, water) : undefined }
}

/** Where people fish at a tide station: at the nearest spot by the sea that is open, if there is one. */
export function shoreNear(parts: Parts, station: Wgs84, day: string): Wgs84 {
  const open = spotsByTheSea(parts, station).filter(
    spot => !isShut(spot, day) && !isClosed(spot.position, day),
  )
  return nearestFirst(open, station)[0]?.position ?? station
}

/** Where on a water its fish are spoken of: on a lake in its middle for everybody, on a river at the given place. */
const biteMark = (water: Lake | River, position: Wgs84) => ('rings' in water ? water.center : position)

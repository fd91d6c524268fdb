import { dayMs, hourMs, midnightOf, minuteMs } from '../../../src/base/chinaTime'
import type { Wgs84 } from '../../../src/base/coordinates'
import { clamp, rounded } from '../../../src/base/numbers'
import { closes, dangersIn } from '../../../src/shared/sky/danger'
import type { NewCatch } from '../../catches/catches'
import type { Place } from '../../places/places'
import { appetiteAt } from '../../world/bite/biteIndex'
import { Dice } from '../../world/dice'
import { speciesOfId } from '../../world/fish/fish'
import { largestLength, usualLength, weightOf } from '../../world/fish/sizes'
import type { Species } from '../../world/fish/species'
import { sunHeight } from '../../world/sky/climate'
import type { SkyHour } from '../../world/sky/Sky'
import { skyAt } from '../../world/sky/sampleSky'
import { wordsFor } from './catchWords'
import { type Haunt, haunts, otherHaunt, speciesIn } from './haunts'

/** Where somebody went for certain, and what he was after. */
export interface Plan {
  place: string
  speciesId: string
}

interface Outing {
  dice: Dice
  haunt: Haunt
  position: Wgs84
  sky: SkyHour
  /** Of the fish landed so far. */
  caught: Set<string>
}

/** What an angler brought home from a day of China; nothing when he stayed there. */
export function outing(
  angler: number,
  day: string,
  places: ReadonlyMap<string, Place>,
  plan?: Plan,
): NewCatch[] {
  const midnight = midnightOf(day)
  const dice = new Dice(angler, midnight / hourMs)
  const isUsualTrip = hasUsualTrip(angler, midnight)
  if (!plan && !isUsualTrip && !dice.happens(isWeekend(midnight) ? 0.22 : 0.04)) return []
  const own = haunts[angler]!
  const haunt = plan
    ? otherHaunt(plan.place, plan.speciesId)
    : isUsualTrip
      ? own[0]!
      : dice.weigh(own, each => 0.7 ** own.indexOf(each))
  const place = places.get(haunt.place)
  if (!place) return []
  const start = midnight + dice.pick(startingHours(angler, Number(day.slice(5, 7)))) * hourMs
  const sky = skyAt(place.position, new Date(start))
  // Nobody stays on the shore in a thunderstorm or a gale.
  if (dangersIn(sky).some(danger => closes(danger, 'shore')) && !plan) return []

  const trip: Outing = { dice, haunt, position: nearby(dice, place.position), sky, caught: new Set() }
  // Hidden as a whole or not at all, else one catch would tell where the others were made.
  const showLocation = isUsualTrip || !dice.happens(0.25)
  const isShared = !dice.happens(0.04)
  const home = start + dice.between(5, 8) * hourMs
  let time = start
  return Array.from({ length: 1 + Math.floor(5 * dice.throw() ** 1.5) }, (_, number) => {
    time += dice.whole(12, 55) * minuteMs
    const planned = number === 0 ? speciesOfId(plan?.speciesId) : undefined
    const species = planned ?? nextBite(trip, time)
    trip.caught.add(species.id)
    const size = sizeOf(dice, species.id)
    const isReleased = dice.happens(size.length < usualLength(species.id)! ? 0.45 : 0.15)
    const telling = { ...trip, ...size, species, isReleased, number }
    return {
      userId: angler,
      speciesId: species.id,
      position: trip.position,
      fishTime: time,
      fishLength: size.length,
      fishWeight: size.weight,
      isReleased,
      showLocation,
      isShared,
      createdAt: home + number * 3 * minuteMs,
      content: wordsFor({ ...telling, place: showLocation ? place.name : undefined }),
      photos: Array.from(
        { length: dice.weigh([1, 2, 3], count => 1 / count ** 2) },
        () => `/files/catch-${species.id}x${dice.whole(1, 99_999)}.jpg`,
      ),
    }
  })
}

const isWeekend = (midnight: number) => [0, 6].includes(new Date(midnight + 12 * hourMs).getUTCDay())

/** On one of five days everybody goes to his favourite water, so that something is heard from there all year. */
function hasUsualTrip(angler: number, midnight: number): boolean {
  const day = Math.floor(midnight / dayMs)
  const [days, number] = [Math.floor(day / 5), day % 5]
  return new Dice(angler, days).whole(0, 4) === number
}

/** Early, or after work; in winter the warm hours. One of them fishes at night. */
function startingHours(angler: number, month: number): readonly number[] {
  if (angler === 10012) return [19, 20, 21]
  return month <= 2 || month === 12 ? [8, 9, 10, 13, 14, 15] : [5, 6, 7, 16, 17, 18]
}

/** Some steps along the shore. */
const nearby = (dice: Dice, { lat, lng, system }: Wgs84): Wgs84 => ({
  lat: lat + dice.between(-0.0005, 0.0005),
  lng: lng + dice.between(-0.0005, 0.0005),
  system,
})

/** What likes the water's warmth and the hour's light is the likeliest, and rather another fish than the same again. */
function nextBite({ dice, haunt, position, sky, caught }: Outing, time: number): Species {
  const sun = sunHeight(position, new Date(time))
  const light = sun > 0.15 ? 'day' : sun > -0.12 ? 'twilight' : 'night'
  const { id } = dice.weigh(speciesIn(haunt), ({ id, commonness }) => {
    const species = speciesOfId(id)!
    const hunger = appetiteAt(sky.waterTemperature, species) * species.light[light]
    return commonness * hunger * (caught.has(id) ? 0.15 : 1)
  })
  return speciesOfId(id)!
}

function sizeOf(dice: Dice, speciesId: string) {
  const usual = usualLength(speciesId)!
  const grown = clamp(usual * Math.exp(0.24 * dice.usual()), 0.72 * usual, 0.9 * largestLength(speciesId)!)
  const length = Math.round(grown * 2) / 2
  const weight = weightOf(speciesId, length)! * dice.between(0.92, 1.1)
  return { length, weight: rounded(weight, weight < 0.1 ? 3 : 2) }
}

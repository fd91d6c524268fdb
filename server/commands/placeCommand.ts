/*
 * Turns an operator's words about a place or a lake into one decision, has it stored, and answers
 * with a line that shows how things stand then. Tables link each verb to a function that reads the
 * words behind it, and the kind of the place chooses the table. A lake takes only the verbs about
 * bans. Words that make no sense give undefined and store nothing, while a number that belongs to
 * nothing throws a SetupError.
 */
import { isDay } from '../../src/base/chinaTime'
import { wgs84 } from '../../src/base/coordinates'
import { placeKind } from '../../src/shared/placeKind'
import { positionText } from '../../src/shared/positionText'
import type { Period } from '../../src/shared/season'
import type { Place, PlaceDecision, Places } from '../places/places'
import { SetupError } from '../SetupError'
import { addressOf } from '../world/geography/addresses'
import { type Lake, lakes } from '../world/geography/waters'

/** Other kinds come from elsewhere: from the map, from tide tables, from people. */
const kinds = {
  spot: placeKind.spot,
  ground: placeKind.fishingGround,
  bridge: placeKind.bridge,
  shop: placeKind.shop,
  market: placeKind.market,
}

/** "2026-09-01 2026-09-30" */
function readPeriod(said: string): Period | undefined {
  // A third word lands in `more`, so "2026-09-01 2026-09-30 x" is refused rather than cut short.
  const [from = '', until = '', ...more] = said.split(' ')
  // Days written like this sort as text just as they do in time. One single day is given as the
  // same day twice.
  return isDay(from) && isDay(until) && from <= until && more.length === 0 ? { from, until } : undefined
}

/**
 * Takes the words behind the verb, joined by blanks, or '' where there are none. Undefined means
 * that they make no sense.
 */
type Facts = Record<string, (said: string) => PlaceDecision | undefined>

/** All that can be said of a lake. */
const factsOfLakes: Facts = {
  'no-fishing'(said) {
    const ban = readPeriod(said)
    return ban && { ban }
  },
  return: said => (said ? undefined : { ban: null }),
}

/** What can be said of any place, of markets, and of fishing grounds. */
const facts: Facts = {
  ...factsOfLakes,
  name: name => (name ? { name } : undefined),
  // An empty text passes here, unlike for a name.
  address: address => ({ address }),
  at(said) {
    const position = readPosition(said)
    return position && { position }
  },
  phone: tel => ({ about: { tel } }),
  // Without days the place is gone for good. With two days it only gets a closure, and stays on
  // the map.
  closed(said) {
    if (!said) return { gone: 'closed' }
    const closure = readPeriod(said)
    return closure && { about: { closure } }
  },
  remove: said => (said ? undefined : { gone: 'removed' }),
  // Replaces the `return` of lakes from the spread above, as a place can also be gone or closed.
  return: said => (said ? undefined : { gone: null, ban: null, about: { closure: null } }),
}
const factsOfMarkets: Facts = {
  ...facts,
  hours: openTime => ({ about: { openTime } }),
  fee: costPrice => ({ about: { costPrice } }),
}
const factsOfGrounds: Facts = {
  ...factsOfMarkets,
  phone: contactPhone => ({ about: { contactPhone } }),
  // Anything but "off" counts as claimed, even no word at all.
  claimed: said => ({ about: { claimStatus: said === 'off' ? 0 : 1 } }),
  rule: rule => ({ about: { rule } }),
}

const factsOf: Record<number, Facts> = {
  [placeKind.fishingGround]: factsOfGrounds,
  [placeKind.market]: factsOfMarkets,
}

/** In one line, with the number that the commands take. */
export function lineOfPlace(places: Places, { id, kind, name, address, position, about }: Place): string {
  const word = Object.entries(kinds).find(([, each]) => each === kind)?.[0] ?? 'station'
  const phone = about.tel || about.contactPhone
  const { from, until } = about.closure ?? {}
  const closed = from && `closed from ${from} to ${until}`
  const all = [word, id, JSON.stringify(name), address, `${position.lat},${position.lng}`, phone, closed]
  return [...all, banInWords(places, id)].filter(Boolean).join(' ')
}

export const lineOfLake = (places: Places, { id, name, center: { lat, lng } }: Lake) =>
  [`lake ${id} ${JSON.stringify(name)} ${lat},${lng}`, banInWords(places, id)].filter(Boolean).join(' ')

function banInWords(places: Places, id: number) {
  const { from, until } = places.banAt(id) ?? {}
  return from && `no fishing from ${from} to ${until}`
}

/** Adds, changes, moves, closes and removes places. Gives how it stands then, or nothing where the words make no sense. */
export function placeCommand(places: Places, [subject = '', what = '', ...words]: string[]) {
  if (subject === 'add') return add(places, [what, ...words])
  const id = Number(subject)
  const lake = lakes.find(each => each.id === id)
  const place = places.find(id)
  // What is gone is no longer found, so `return` is the one verb that still reaches it.
  if (!place && !lake && !(what === 'return' && places.isGone(id)))
    throw new SetupError(
      `There is no place ${subject}. "npm run club -- find NAME" shows places with their numbers.`,
    )
  const known = lake ? factsOfLakes : (factsOf[place?.kind ?? 0] ?? facts)
  // Without hasOwn, a word such as "toString" would find what every object inherits.
  const decision = Object.hasOwn(known, what) && known[what]!(words.join(' '))
  if (!decision) return undefined
  places.decide(id, decision)
  // After a removal nothing is found any more, so the line shows the place as it was before, with
  // "removed" behind it.
  const changed = places.find(id) ?? place
  const line = lake ? lineOfLake(places, lake) : lineOfPlace(places, changed!)
  return [line, decision.gone].filter(Boolean).join(' ')
}

function add(places: Places, [word = '', at = '', name = '', ...address]: string[]) {
  const kind = Object.hasOwn(kinds, word) && kinds[word as keyof typeof kinds]
  const position = readPosition(at)
  if (!kind || !position || !name) return undefined
  const place = {
    kind,
    name,
    position,
    address: address.join(' ') || addressOf({ name, position }),
    about: {},
  }
  const id = places.add(place)
  // Then it comes back with the others when a backup is put back.
  places.decide(id, place)
  return lineOfPlace(places, { id, ...place })
}

/** As GPS devices tell it, and the app. */
const readPosition = positionText(wgs84)

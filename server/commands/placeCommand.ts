import { wgs84 } from '../../src/base/coordinates'
import { placeKind } from '../../src/shared/placeKind'
import { positionText } from '../../src/shared/positionText'
import type { Place, PlaceDecision, Places } from '../places/places'
import { SetupError } from '../SetupError'
import { addressOf } from '../world/geography/addresses'

/** Other kinds come from elsewhere: from the map, from tide tables, from people. */
const kinds = {
  spot: placeKind.spot,
  ground: placeKind.fishingGround,
  bridge: placeKind.bridge,
  shop: placeKind.shop,
  market: placeKind.market,
}

/** What can be said of any place, of markets, and of fishing grounds. */
const facts: Record<string, (said: string) => PlaceDecision | undefined> = {
  name: name => (name ? { name } : undefined),
  address: address => ({ address }),
  at(said) {
    const position = readPosition(said)
    return position && { position }
  },
  phone: tel => ({ about: { tel } }),
  remove: () => ({ isGone: true }),
}
const factsOfMarkets: typeof facts = {
  ...facts,
  hours: openTime => ({ about: { openTime } }),
  fee: costPrice => ({ about: { costPrice } }),
}
const factsOfGrounds: typeof facts = {
  ...factsOfMarkets,
  phone: contactPhone => ({ about: { contactPhone } }),
  claimed: said => ({ about: { claimStatus: said === 'off' ? 0 : 1 } }),
  rule: rule => ({ about: { rule } }),
}

const factsOf: Record<number, typeof facts> = {
  [placeKind.fishingGround]: factsOfGrounds,
  [placeKind.market]: factsOfMarkets,
}

/** In one line, with the number that the commands take. */
export function lineOfPlace({ id, kind, name, address, position, about }: Place): string {
  const word = Object.entries(kinds).find(([, each]) => each === kind)?.[0] ?? 'station'
  const phone = about.tel || about.contactPhone
  const all = [word, id, JSON.stringify(name), address, `${position.lat},${position.lng}`, phone]
  return all.filter(Boolean).join(' ')
}

/** Adds, changes, moves and removes places. Gives how it stands then, or nothing where the words make no sense. */
export function placeCommand(places: Places, [subject = '', what = '', ...words]: string[]) {
  if (subject === 'add') return add(places, [what, ...words])
  const id = Number(subject)
  if (what === 'return' && places.isGone(id)) places.decide(id, { isGone: false })
  const place = places.find(id)
  if (!place)
    throw new SetupError(
      `There is no place ${subject}. "npm run club -- find NAME" shows places with their numbers.`,
    )
  if (what === 'return') return lineOfPlace(place)
  const known = factsOf[place.kind] ?? facts
  const decision = Object.hasOwn(known, what) && known[what]!(words.join(' '))
  if (!decision) return undefined
  places.decide(id, decision)
  const changed = places.find(id)
  return changed ? lineOfPlace(changed) : `${lineOfPlace(place)} removed`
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
  return lineOfPlace({ id, ...place })
}

/** As GPS devices tell it, and the app. */
const readPosition = positionText(wgs84)

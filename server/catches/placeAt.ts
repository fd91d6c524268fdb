import { LRUCache } from 'lru-cache'
import type { Wgs84 } from '../../src/base/coordinates'
import { placeKind } from '../../src/shared/placeKind'
import type { Place, Places } from '../places/places'
import { addressAt } from '../world/geography/addresses'
import { nearest } from '../world/geography/districts'
import { isByTheSea } from '../world/geography/openSea'
import { riverBeside, waterAt } from '../world/geography/waterAt'
import type { CatchPlace } from './catch'

/** Metres from a spot's mark within which a catch was made there. */
const atPlace = 300

const fished: readonly (readonly number[])[] = [[placeKind.spot, placeKind.fishingGround], [placeKind.bridge]]

/** Looking up takes long and always finds the same, and most catches are made where others were. */
const known = new LRUCache<string, ReturnType<typeof lookUp>>({ max: 500 })

const lookUp = (at: Wgs84) => ({ ...addressAt(at), waterId: waterCaughtIn(at)?.id })

/** Also a river that is drawn some way off; but by the sea the catch may come from there. */
const waterCaughtIn = (at: Wgs84) => waterAt(at) ?? (isByTheSea(at) ? undefined : riverBeside(at))

/** All that a position tells of a catch; `named` is how the angler calls the place. */
export function placeAt(places: Places, position: Wgs84, named?: string): CatchPlace & { city: string } {
  const place = fishedPlaceAt(places, position)
  // A spot's own catches all belong to one water.
  const at = place?.position ?? position
  const key = `${at.lat},${at.lng}`
  const found = known.get(key) ?? lookUp(at)
  known.set(key, found)
  const { province, city, district, code, spot, waterId } = found
  return {
    position,
    province,
    city,
    district,
    code,
    text: named || place?.name || spot || district || city,
    placeId: place?.id,
    // The ponds of a fishing ground are waters of their own.
    waterId: place?.kind === placeKind.fishingGround ? undefined : waterId,
  }
}

/** Where people fish: a spot below a bridge goes before the bridge. */
export function fishedPlaceAt(places: Places, position: Wgs84): Place | undefined {
  const around = places.around(position, atPlace)
  for (const kinds of fished) {
    const found = nearest(
      around.filter(({ kind }) => kinds.includes(kind)),
      position,
    )
    if (found && found.metres <= atPlace) return found.item
  }
  return undefined
}

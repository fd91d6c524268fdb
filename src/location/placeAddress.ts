import type { Gcj02 } from '../base/coordinates'
import { findPointAddress, type ReverseGeocodeResult, unknownPlace } from './placeNames'

type Answer = Promise<ReverseGeocodeResult | undefined>

let latest: { position: Gcj02; answer: Answer } | undefined

/**
 * The address of a place on the map; nothing when it has none, or the server can't be asked. The last answer is kept,
 * as the sheet of a pressed place, the form opened from it and the new record ask for the same place.
 */
export function addressAt(position: Gcj02): Answer {
  const { lat, lng } = position
  if (latest?.position.lat !== lat || latest.position.lng !== lng)
    latest = { position, answer: ask(position) }
  return latest.answer
}

async function ask(position: Gcj02): Answer {
  const found = await findPointAddress(position).catch(() => undefined)
  if (found && found.fullAddress !== unknownPlace) return found
  if (latest?.position === position) latest = undefined
  return undefined
}

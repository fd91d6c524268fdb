import type { Gcj02 } from '../base/coordinates'
import { findPointAddress, type ReverseGeocodeResult, unknownPlace } from './placeNames'

type Answer = Promise<ReverseGeocodeResult | undefined>

let latest: { position: Gcj02; answer: Answer } | undefined

/**
 * What a spot on the map is called; nothing when nobody knows, or can be asked now. The sheet of a pressed
 * place, the form opened from it and the record that it makes share one question.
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

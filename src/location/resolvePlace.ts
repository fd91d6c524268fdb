import { convertCoordinates, type Gcj02, type Position } from '../base/coordinates'
import { haversineMeters } from '../shared/distance'
import { currentLocation } from './currentLocation'

/** A place and what it is called; the name belongs to this very position or is missing. */
export interface NamedPlace<P extends Position = Position> {
  position: P
  name?: string
}

/** Metres within which weather and city are the same. */
const sameCity = 3000

export const isNear = (a: Position, b: Position) => haversineMeters(a, b) < sameCity

/** Metres. Fishing can be forbidden at the water's edge and allowed a few steps away. */
const sameShore = 50

export const isAtSameShore = (a: Position, b: Position) => haversineMeters(a, b) < sameShore

/** Metres within which an earlier forecast is better than none. */
const sameSky = 50_000

export const isUnderSameSky = (a: Position, b: Position) => haversineMeters(a, b) < sameSky

/** The place that a page was opened for, else the user's own, as the server expects it. */
export function resolvePlace(given?: NamedPlace): NamedPlace<Gcj02> | undefined {
  const own = currentLocation.fix && { position: currentLocation.fix.gcj02, name: currentLocation.fix.city }
  if (!given) return own
  const position = convertCoordinates(given.position, 'gcj02')
  const name = given.name || (own && isNear(own.position, position) ? own.name : undefined)
  return { position, name }
}

import { convertCoordinates, type Gcj02, type Position } from '../base/coordinates'
import { currentLocation } from './currentLocation'
import { isNear } from './nearness'

/** A place and what it is called; the name belongs to this very position or is missing. */
export interface NamedPlace<P extends Position = Position> {
  position: P
  name?: string
}

/** The place that a page was opened for, else the user's own, as the server expects it. */
export function resolvePlace(given?: NamedPlace): NamedPlace<Gcj02> | undefined {
  const own = currentLocation.fix && { position: currentLocation.fix.gcj02, name: currentLocation.fix.city }
  if (!given) return own
  const position = convertCoordinates(given.position, 'gcj02')
  const name = given.name || (own && isNear(own.position, position) ? own.name : undefined)
  return { position, name }
}

import { hourMs } from '../base/chinaTime'
import { convertCoordinates, type Gcj02, type Wgs84 } from '../base/coordinates'
import { optional, type RecordOf, text } from '../base/readers'
import type { PhonePosition } from '../platform/geolocation'

/** The names of a place, from the country's part down to the house; missing is what nobody knows. */
export const placeNameFields = {
  province: optional(text),
  city: optional(text),
  district: optional(text),
  township: optional(text),
  address: optional(text),
  cityCode: optional(text),
}
export type PlaceNames = RecordOf<typeof placeNameFields>

/** Without the missing names, so that those don't replace the names of another source. */
export const knownNames = <N extends PlaceNames>(names: N) =>
  Object.fromEntries(Object.entries(names).filter(([, name]) => name !== undefined)) as Partial<N>

/** Where the user is. */
export interface LocationFix extends PlaceNames {
  gcj02: Gcj02
  wgs84: Wgs84
  /** Where the names were asked for; missing while nobody has. */
  namedAt?: Gcj02
  /** Only roughly known, by the address of the network connection. */
  isIpLocation: boolean
  /** Metres. */
  accuracy?: number
  /** Metres. */
  altitude?: number
  /** Metres a second. */
  speed?: number
  /** Degrees from north, where the phone moves to. */
  heading?: number
  /** When it was measured, by the phone's clock, in milliseconds. */
  timestamp?: number
}

/** Milliseconds after which the user may have left the place where he caught something. */
export const stillThere = hourMs

/** Metres; a phone that may tell an app only roughly where it is gives a few thousand. */
const roughFrom = 1000

/** Good enough to open a map there, but not to mark it as the place where the user is. */
export const isRough = ({ isIpLocation, accuracy = 0 }: Pick<LocationFix, 'isIpLocation' | 'accuracy'>) =>
  isIpLocation || accuracy >= roughFrom

/** Metres; what is less is hardly seen on a map. */
const tellsFrom = 50

/** By how many metres the place may be wrong, if that matters to whoever looks for it. */
export const doubtOf = ({ accuracy = 0 }: Pick<LocationFix, 'accuracy'>) =>
  accuracy >= tellsFrom ? Math.round(accuracy) : undefined

/** "  ±320米", or nothing. */
export function doubtText(fix: Pick<LocationFix, 'accuracy'>): string {
  const doubt = doubtOf(fix)
  return doubt ? `  ±${doubt}米` : ''
}

export function fixFromPhone({ position, time, ...measured }: PhonePosition): LocationFix {
  return {
    ...measured,
    wgs84: position,
    gcj02: convertCoordinates(position, 'gcj02'),
    isIpLocation: false,
    timestamp: time,
  }
}

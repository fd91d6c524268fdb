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
  /** From so long ago that the user may have gone elsewhere. */
  isOld?: boolean
  /** Metres. */
  accuracy?: number
  /** Metres. */
  altitude?: number
  /** Metres a second. */
  speed?: number
  /** Degrees from north, where the phone moves to. */
  heading?: number
  /** Milliseconds since 1970. */
  timestamp?: number
}

/** Milliseconds for which a position counts as the present one. */
export const stillThere = hourMs

/** Metres; a phone that may tell an app only roughly where it is gives a few thousand. */
const roughFrom = 1000

/** Good enough to open a map there, but not to mark it as the place where the user is. */
export const isRough = ({
  isIpLocation,
  isOld = false,
  accuracy = 0,
}: Pick<LocationFix, 'isIpLocation' | 'isOld' | 'accuracy'>) => isIpLocation || isOld || accuracy >= roughFrom

export function fixFromPhone({ position, time, ...measured }: PhonePosition): LocationFix {
  return {
    ...measured,
    wgs84: position,
    gcj02: convertCoordinates(position, 'gcj02'),
    isIpLocation: false,
    isOld: false,
    timestamp: time,
  }
}

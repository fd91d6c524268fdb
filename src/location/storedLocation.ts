/*
 * Keeps the last known positions on the phone and reads them back while they are fresh enough.
 * Measured and rough positions live in separate pairs of preferences, each a place record and the
 * time of saving. Saving picks the pair by isIpLocation; reading goes through storedFix, which
 * turns a loose record into a LocationFix, and readWhileFresh, which drops it once too old.
 */
import { hourMs } from '../base/chinaTime'
import { convertCoordinates, type Position, readGcj02 } from '../base/coordinates'
import {
  anyRecord,
  flat,
  type LooseRecord,
  map,
  named,
  number,
  oneOf,
  optional,
  orElse,
  type Reader,
  record,
  yesNo,
} from '../base/readers'
import { preference } from '../store/preferences'
import { type LocationFix, placeNameFields } from './locationFix'

const deviceFixHolds = 24 * hourMs
const ipPositionHolds = 6 * hourMs

/** Older versions wrote seconds. */
const time: Reader<number> = map(number, value => (value < 1_000_000_000_001 ? value * 1000 : value))

const deviceFix = { place: preference('locationInfo', anyRecord), time: preference('locationInfoTime', time) }
const ipPosition = {
  place: preference('ipLocationInfo', anyRecord),
  time: preference('ipLocationInfoTime', time),
}
const selectedLocation = preference('selectedLocation', anyRecord)

/**
 * A record without a type counts as gcj02. Whatever its system, both gcj02 and wgs84 are computed
 * from it, so saving needs to write only one.
 */
const readStoredFix = map(
  record({
    position: flat(readGcj02),
    system: named('type', orElse(oneOf('gcj02', 'wgs84', 'bd09'), 'gcj02')),
    timestamp: optional(named(['timestampMs', 'timestamp', 'time'], time)),
    isIpLocation: optional(named(['isIpLocation', 'is_ip_location'], yesNo)),
    accuracy: optional(number),
    ...placeNameFields,
  }),
  ({ position, system, ...fix }) => {
    const place: Position = { ...position, system }
    return { ...fix, gcj02: convertCoordinates(place, 'gcj02'), wgs84: convertCoordinates(place, 'wgs84') }
  },
)

/**
 * Neither township nor namedAt is kept, so after a restart the distance to the named place counts
 * from the stored position itself.
 */
export function saveLocationFix(fix: LocationFix) {
  const { gcj02, province, city, district, address, cityCode, isIpLocation, accuracy } = fix
  const kept = isIpLocation ? ipPosition : deviceFix
  void kept.place.set({
    latitude: gcj02.lat,
    longitude: gcj02.lng,
    timestampMs: fix.timestamp,
    isIpLocation,
    accuracy,
    type: gcj02.system,
    cityCode,
    province,
    city,
    district,
    address,
  })
  // The moment of saving, not of measuring; freshness counts from here.
  void kept.time.set(Date.now())
}

/** A measured position of the last day, else a rough one of the last hours. */
export const loadCachedLocation = () => readDeviceFix() ?? loadCachedIpLocation()

/**
 * Leaves measured positions out, so it also serves when the location permission is missing.
 */
export const loadCachedIpLocation = () => readWhileFresh(ipPosition, ipPositionHolds, true)

const readDeviceFix = () => readWhileFresh(deviceFix, deviceFixHolds, false)

/** What the app begins with: a place that the user once chose holds for ever. */
export const firstKnownLocation = () => storedFix(selectedLocation.get(), false) ?? loadCachedLocation()

/**
 * Without a time of saving the fix's own timestamp decides, and with neither the fix is returned
 * whatever its age. A measured one saved 25 hours ago is dropped, one of exactly 24 still holds.
 */
function readWhileFresh(kept: typeof deviceFix, holds: number, isIpLocation: boolean) {
  const savedAt = kept.time.get()
  const fix = storedFix(kept.place.get(), isIpLocation, savedAt)
  const since = savedAt ?? fix?.timestamp
  return since && Date.now() - since > holds ? undefined : fix
}

/** Whether it is a rough position is told by where it was kept, unless it says so itself. */
function storedFix(
  place: LooseRecord | undefined,
  isIpLocation: boolean,
  savedAt = 0,
): LocationFix | undefined {
  // A timestamp of 0 in the result means that no time is known, as for a chosen place stored
  // without one.
  const fix = readStoredFix(place)
  return (
    fix && {
      ...fix,
      timestamp: fix.timestamp ?? savedAt,
      isIpLocation: fix.isIpLocation ?? isIpLocation,
    }
  )
}

import { convertCoordinates } from '../../base/coordinates'
import { type LooseRecord, map, text } from '../../base/readers'
import { addressAt } from '../../location/placeAddress'
import { type ReverseGeocodeResult, unknownPlace } from '../../location/placeNames'
import type { MapObject } from '../mapObject'
import { mapObjects } from '../mapObjectStore'
import { positionOf } from './markerFeature'

const known = map(text, address => (address === unknownPlace ? undefined : address))

/** What the marker itself knows of its address. */
export const markerAddress = ({ style }: MapObject): string | undefined =>
  [style.detailedAddress, style.formattedAddress, style.address, style.locationName].map(known).find(Boolean)

/** The address as a marker's style stores it. */
export const addressFields = ({ fullAddress, shortAddress, city }: ReverseGeocodeResult): LooseRecord => ({
  address: fullAddress,
  detailedAddress: fullAddress,
  formattedAddress: fullAddress,
  locationName: fullAddress,
  regionAddress: shortAddress,
  ...(city && { city }),
})

/**
 * Asks for the address of a marker that was made without a network. It is stored as no change of the user's, so that
 * nothing is sent: his other phones ask for themselves.
 */
export async function completeAddress(marker: MapObject) {
  if (markerAddress(marker)) return
  const address = await addressAt(convertCoordinates(positionOf(marker), 'gcj02'))
  const now = mapObjects.findLive(marker.id)
  if (address && now && !markerAddress(now))
    await mapObjects.put({ ...now, style: { ...now.style, ...addressFields(address) } })
}

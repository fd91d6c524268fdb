/*
 * Puts positions into words. Both routes convert to WGS84, look up the address among landmarks and
 * nearby places, and shape it by inWords. The first answers for the fixed home position, whoever
 * asks; the second for a given position, and adds the fishing rule there.
 */
import { dayOf } from '../../src/base/chinaTime'
import { convertCoordinates, type Position } from '../../src/base/coordinates'
import { refuse } from '../answers'
import type { ServerParts } from '../api'
import { unknownRuleAt } from '../waters/waterBody'
import { type Address, addressAt, addressText, nearby } from '../world/geography/addresses'
import { fishingRuleAt } from '../world/geography/banZones'
import { landmarks } from '../world/geography/landmarks'
import { waterAt } from '../world/geography/waterAt'
import { home } from '../world/home'

/** Places in words. */
export function locationRoutes({ api, places }: ServerParts) {
  function placeInWords(position: Position) {
    const at = convertCoordinates(position, 'wgs84')
    return inWords(addressAt(at, [...landmarks, ...places.around(at, nearby)]))
  }

  api.get('/v1/ipCoordinate', () => {
    const { province, city, district, township, address, cityCode } = placeInWords(home)
    return { lat: home.lat, lon: home.lng, province, city, district, township, address, cityCode }
  })

  api.post('/v1/reGeo', ({ params, now }) => {
    const position = params.position() ?? refuse('缺少位置')
    const at = convertCoordinates(position, 'wgs84')
    const water = waterAt(at)
    const day = dayOf(now)
    // The rule of a ban zone comes first. Only without one, and only on a water, is unknownRuleAt
    // asked.
    const fishingRule = fishingRuleAt(at, day) || (water && unknownRuleAt(places, water, at, day))
    return { ...placeInWords(position), fishingRule }
  })
}

function inWords(address: Address) {
  const { province, city, district, code, spot } = address
  // The address line is the finest name there is: spot, else district, else city. The wider codes
  // come from the district's: 350203 gives 350200 for the city and 350000 for the province. An
  // empty code leaves them empty.
  return {
    province,
    city,
    district,
    township: '',
    address: spot || district || city,
    formattedAddress: addressText(address),
    adCode: code,
    cityCode: code && `${code.slice(0, 4)}00`,
    provincecode: code && `${code.slice(0, 2)}0000`,
  }
}

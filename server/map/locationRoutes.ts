import type { Position } from '../../src/common/coordinates'
import { refuse, type ServerParts } from '../api'
import { type NearestPlace, nearestPlace } from '../world/geography/addresses'
import { home } from '../world/home'

/** Places in words. */
export function locationRoutes({ api, places }: ServerParts) {
  const placeInWords = (position: Position) => inWords(nearestPlace(position, places.all()))

  api.get('/v1/ipCoordinate', () => {
    const { province, city, district, township, address, cityCode } = placeInWords(home)
    return { lat: home.lat, lon: home.lng, province, city, district, township, address, cityCode }
  })

  api.post('/v1/reGeo', ({ params }) => placeInWords(params.position() ?? refuse('缺少位置')))
}

/** Landmarks farther away than this say nothing about a place. */
const NEARBY = 4000

function inWords({ name, metres, district }: NearestPlace) {
  const { province, city, code } = district
  const landmark = metres < NEARBY && name !== district.name ? name : ''
  const address = landmark && (metres < 150 ? landmark : `${landmark}附近`)
  return {
    province,
    city,
    district: district.name,
    township: '',
    address: address || district.name,
    // The four great cities are their own provinces.
    formattedAddress: `${province === city ? '' : province}${city}${district.name}${address}`,
    adCode: code,
    cityCode: `${code.slice(0, 4)}00`,
    provincecode: `${code.slice(0, 2)}0000`,
  }
}

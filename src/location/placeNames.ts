import { convertCoordinates, type Gcj02 } from '../base/coordinates'
import { anyRecord, type LooseRecord, map, text } from '../base/readers'
import { reverseGeocode } from './api'
import type { PlaceNames } from './locationFix'

export const unknownPlace = '未知位置'

/** For a place without a name. */
export function coordinatesText(position: Gcj02): string {
  const { lat, lng } = convertCoordinates(position, 'wgs84')
  return `经度:${lng.toFixed(5)}, 纬度:${lat.toFixed(5)} WGS84`
}

export interface ReverseGeocodeResult {
  /** Province, city, district and street. */
  shortAddress: string
  fullAddress: string
  /** The city, or the district that is one of its own. */
  city?: string
  /** What a lake or river's visitor should know who wants to fish there; only our own server tells it. */
  fishingRule?: string
  names: PlaceNames & { adCode?: string; provinceCode?: string }
}

/** The map vendor behind the server sends "[]" or "{}" for what it does not know. */
const addressText = map(text, value => (value === '[]' || value === '{}' ? undefined : value))

/** Its answers come flat, with "addressComponent", or with both inside "regeocode". */
export function readAddressAnswer(answer: LooseRecord): ReverseGeocodeResult {
  const regeocode = anyRecord(answer.regeocode)
  const component = anyRecord(answer.addressComponent) ?? anyRecord(regeocode?.addressComponent)
  const streetNumber = anyRecord(answer.streetNumber) ?? anyRecord(component?.streetNumber)
  const own = (key: string) => addressText(answer[key])
  const either = (key: string) => own(key) ?? addressText(component?.[key])

  const [province, city, district] = [either('province'), either('city'), either('district')]
  const street =
    own('street') ??
    own('streetName') ??
    own('road') ??
    addressText(component?.street) ??
    addressText(streetNumber?.street) ??
    either('township')
  const joined = [...new Set([province, city, district, street])].join('')
  const address = own('address') ?? own('formattedAddress') ?? addressText(regeocode?.formatted_address)
  return {
    shortAddress: joined || unknownPlace,
    fullAddress: address ?? (joined || unknownPlace),
    city: city ?? district ?? province,
    fishingRule: own('fishingRule'),
    names: {
      province,
      city,
      district,
      township: either('township'),
      address,
      cityCode: either('cityCode'),
      adCode: either('adCode'),
      provinceCode: own('provincecode') ?? own('provinceCode'),
    },
  }
}

/** Fails when the server cannot be asked or knows nothing. */
export const findPointAddress = async (position: Gcj02, signal?: AbortSignal) =>
  readAddressAnswer(await reverseGeocode(position, signal))

/** Those that a position keeps; fails when the server cannot be asked. */
export async function placeNamesAt(position: Gcj02): Promise<PlaceNames> {
  const { province, city, district, township, address, cityCode } = (await findPointAddress(position)).names
  return { province, city, district, township, address, cityCode }
}

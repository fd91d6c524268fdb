import { iso1A2Code } from '@rapideditor/country-coder'
import type { Wgs84 } from '../../../src/base/coordinates'
import { citiesAbroad } from './cities'
import { districtCodeAt } from './districtOutlines'
import { type District, districts, nearest } from './districts'
import { landmarks } from './landmarks'
import { waterNameAt } from './waters'

/** A place in words, from the country's part down to what lies there; a part that nobody knows is empty. */
export interface Address {
  province: string
  city: string
  district: string
  /** Of the district, six digits. */
  code: string
  /** "白城沙滩附近", or the water that the place lies on. */
  spot: string
}

/** Metres within which a place is still spoken of by a landmark's name. */
export const nearby = 4000
/** Metres within which it is as good as there. */
const rightThere = 150
/** Metres round the middle of a city outside the table of districts that go by its name. */
const cityReach = 25_000

interface Named {
  name: string
  position: Wgs84
}

/** `known` are the things that may name the spot. Far from everything known all parts are empty. */
export function addressAt(at: Wgs84, known: readonly Named[] = landmarks): Address {
  const spot = waterNameAt(at) || spotNear(at, known)
  const district = districtAt(at)
  if (district) {
    const { province, city, name, code } = district
    return { province, city, district: name, code, spot }
  }
  const abroad = nearest(citiesAbroad, at)
  const city = abroad && abroad.metres < cityReach ? abroad.item.name : ''
  return { province: '', city, district: '', code: '', spot }
}

const byCode = new Map(districts.map(district => [district.code, district]))

/** Metres; the largest counties reach so far from their seats. */
const farthest = 350_000

/** The district that a place belongs to: of a few nobody has the outline, and there the nearest seat tells. */
function districtAt(position: Wgs84): District | undefined {
  if (iso1A2Code([position.lng, position.lat], { level: 'territory' }) !== 'CN') return undefined
  const outlined = byCode.get(districtCodeAt(position) ?? '')
  if (outlined) return outlined
  const { item, metres } = nearest(districts, position)!
  return metres < farthest ? item : undefined
}

function spotNear(at: Wgs84, known: readonly Named[]): string {
  const found = nearest(known, at)
  if (!found || found.metres > nearby) return ''
  return found.metres < rightThere ? found.item.name : `${found.item.name}附近`
}

/** "福建省厦门市思明区白城沙滩附近"; nothing is said twice where a city is its own province or district. */
export const addressText = ({ province, city, district, spot }: Address): string =>
  [...new Set([province, city, district, spot])].join('')

/** Where a thing with a name lies; not beside itself. */
export function addressOf({ name, position }: Named): string {
  const address = addressAt(position)
  return addressText(address.spot === name ? { ...address, spot: '' } : address)
}

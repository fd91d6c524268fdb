import { iso1A2Code } from '@rapideditor/country-coder'
import type { Wgs84 } from '../../../src/base/coordinates'
import { citiesAbroad } from './cities'
import { type District, districts, nearest } from './districts'
import { readGeography } from './geographyFiles'
import { landmarks } from './landmarks'
import { covers } from './outlines'
import { lakeAt } from './waters'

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
  const spot = lakeAt(at)?.name || spotNear(at, known)
  const district = districtAt(at)
  if (district) {
    const { province, city, name, code } = district
    return { province, city, district: name, code, spot }
  }
  const abroad = nearest(citiesAbroad, at)
  const city = abroad && abroad.metres < cityReach ? abroad.item.name : ''
  return { province: '', city, district: '', code: '', spot }
}

/** By the first two digits of their codes. An area goes by its nearest seat, though never by one across the border. */
const areas = Object.entries(readGeography<Record<string, [lng: number, lat: number][][]>>('provinces'))
const provinceAt = (at: Wgs84) => areas.find(([, rings]) => covers(rings, at))?.[0]
const districtsOf = new Map(
  areas.map(([province]) => [province, districts.filter(({ code }) => code.startsWith(province))]),
)

/** The largest counties reach so many metres from their seat. */
const farthest = 350_000

/** The district that a place belongs to; none where the table of districts does not reach. */
function districtAt(position: Wgs84): District | undefined {
  if (iso1A2Code([position.lng, position.lat], { level: 'territory' }) !== 'CN') return undefined
  const province = provinceAt(position)
  const { item, metres } = nearest(province ? districtsOf.get(province)! : districts, position)!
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

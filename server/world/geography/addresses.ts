import { iso1A2Code } from '@rapideditor/country-coder'
import { type Wgs84, wgs84 } from '../../../src/base/coordinates'
import { citiesAbroad } from './cities'
import { type District, districts, nearest } from './districts'
import { readGeography } from './geographyFiles'
import { landmarks } from './landmarks'
import { covers } from './outlines'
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

/**
 * Towns that lie closer to the seat of another district, by their own district's code: islands of all coasts, and round
 * the home of the sample world those across a bay.
 */
const outlyingTowns: Record<string, [lng: number, lat: number][]> = {
  210281: [
    [121.45, 39.55],
    [121.3, 39.43],
  ],
  310151: [
    [121.7, 31.4],
    [121.84, 31.34],
    [121.95, 31.52],
    [122.24, 31.42],
  ],
  320707: [[119.28, 34.87]],
  330225: [[121.8, 29.07]],
  330305: [[121.19, 27.99]],
  330326: [[121.07, 27.46]],
  330327: [[120.53, 27.18]],
  330381: [[121.2, 27.63]],
  330902: [
    [121.88, 30.06],
    [122.03, 30.17],
  ],
  331002: [[121.89, 28.46]],
  331082: [[121.92, 28.72]],
  350105: [[119.6, 26.1]],
  350122: [[119.65, 26.17]],
  350203: [
    [118.08, 24.475],
    [118.11, 24.475],
    [118.18, 24.475],
    [118.19, 24.492],
    [118.126, 24.367],
  ],
  350205: [
    [117.99, 24.455],
    [118.058, 24.49],
    [118.025, 24.545],
    [117.96, 24.56],
    [117.925, 24.595],
  ],
  350206: [
    [118.075, 24.49],
    [118.095, 24.545],
    [118.185, 24.53],
  ],
  350211: [
    [118.02, 24.69],
    [118.038, 24.57],
    [117.99, 24.612],
  ],
  350212: [[118.21, 24.775]],
  350213: [
    [118.2, 24.562],
    [118.228, 24.542],
    [118.255, 24.74],
    [118.322, 24.56],
    [118.385, 24.557],
  ],
  350305: [[119.13, 25.07]],
  350581: [[118.7, 24.685]],
  350582: [
    [118.456, 24.665],
    [118.57, 24.525],
    [118.597, 24.575],
    [118.665, 24.63],
  ],
  350583: [[118.424, 24.62]],
  350602: [[117.66, 24.63]],
  350603: [[117.71, 24.575]],
  350604: [
    [117.8, 24.52],
    [117.9, 24.52],
    [117.963, 24.412],
    [118.007, 24.317],
    [118.06, 24.253],
    [118.07, 24.375],
    [118.13, 24.27],
    [118.144, 24.335],
  ],
  350623: [
    [117.95, 24.19],
    [117.6, 23.75],
    [117.7, 23.78],
  ],
  350626: [[117.69, 23.54]],
  350921: [[120.34, 26.66]],
  350982: [
    [120.7, 27],
    [120.35, 26.95],
  ],
  370211: [[119.93, 35.63]],
  370215: [
    [120.96, 36.42],
    [120.77, 36.23],
  ],
  370602: [[121.52, 37.56]],
  370614: [
    [120.82, 38.3],
    [120.905, 38.37],
  ],
  370687: [[121.39, 36.26]],
  371082: [[122.48, 37.45]],
  440305: [[113.8, 22.41]],
  440402: [
    [113.64, 22.42],
    [114.03, 22.1],
    [114.27, 22.05],
  ],
  440781: [[112.58, 21.65]],
  440811: [
    [110.4, 21],
    [110.59, 20.9],
  ],
  440825: [[110.45, 20.65]],
  441303: [[114.63, 22.46]],
  441704: [[112.19, 21.55]],
  450502: [
    [109.12, 21.04],
    [109.21, 20.91],
  ],
}
const townsOf = (district: District): District[] => [
  district,
  ...(outlyingTowns[district.code] ?? []).map(([lng, lat]) => ({ ...district, position: wgs84(lat, lng) })),
]
const towns = districts.flatMap(townsOf)

/** By the first two digits of their codes. An area goes by its nearest town, though never by one across the border. */
const areas = Object.entries(readGeography<Record<string, [lng: number, lat: number][][]>>('provinces'))
const provinceAt = (at: Wgs84) => areas.find(([, rings]) => covers(rings, at))?.[0]
const townsIn = new Map(
  areas.map(([province]) => [province, towns.filter(({ code }) => code.startsWith(province))]),
)

/** The largest counties reach so many metres from their towns. */
const farthest = 350_000

/** The district that a place belongs to; none where the table of districts does not reach. */
function districtAt(position: Wgs84): District | undefined {
  if (iso1A2Code([position.lng, position.lat], { level: 'territory' }) !== 'CN') return undefined
  const province = provinceAt(position)
  const { item, metres } = nearest(province ? townsIn.get(province)! : towns, position)!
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

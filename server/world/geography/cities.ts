import { type Wgs84, wgs84 } from '../../../src/base/coordinates'
import { haversineMeters } from '../../../src/shared/distance'
import { type District, districts } from './districts'
import { citiesByZoom } from './farNames'
import { landmarks } from './landmarks'

export interface City {
  name: string
  /** Of the prefecture; missing for cities outside the table of districts. */
  code?: string
  province?: string
  position: Wgs84
}

/** Counties right under a province, without a city in between. */
const standsAlone = /^..90/

const districtsOfCities = new Map<string, District[]>()
for (const district of districts) {
  if (standsAlone.test(district.code)) continue
  const known = districtsOfCities.get(district.city)
  if (known) known.push(district)
  else districtsOfCities.set(district.city, [district])
}

export const citiesOfDistricts = [...districtsOfCities].map(([name, members]) => {
  const { code, province } = members[0]!
  // Round 厦门 the landmarks place the names better.
  const known = landmarks.find(({ kind, name: mark }) => kind === 'city' && name === `${mark}市`)
  const position = known?.position ?? middleOf(members).position
  return { name, code: `${code.slice(0, 4)}00`, province, position }
})

/** Where the urban districts lie closest, else the first county, which is the seat. */
function middleOf(members: District[]): District {
  const urban = members.filter(({ name }) => name.endsWith('区'))
  const crowd = (at: District) =>
    urban.reduce(
      (sum, { position }) => sum + 1 / (1 + (haversineMeters(position, at.position) / 8000) ** 2),
      0,
    )
  return urban.reduce((best, next) => (crowd(next) > crowd(best) ? next : best), urban[0] ?? members[0]!)
}

export const citiesAbroad: City[] = Object.values(citiesByZoom).flatMap(rows =>
  rows.map(([name, lng, lat]) => ({ name, position: wgs84(lat, lng) })),
)

export const cities: City[] = [...citiesOfDistricts, ...citiesAbroad]

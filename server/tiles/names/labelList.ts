import { citiesOfDistricts } from '../../world/geography/cities'
import { districts } from '../../world/geography/districts'
import { citiesByZoom, seas } from '../../world/geography/farNames'
import { landmarks } from '../../world/geography/landmarks'
import { lakes } from '../../world/geography/waters'
import { markets } from '../../world/places/placeRows'
import { type Point, toPlane } from '../frame'

/** How a name is written; the icon beside it goes by the same word. */
export type Look =
  | 'capital'
  | 'city'
  | 'town'
  | 'village'
  | 'sea'
  | 'water'
  | 'island'
  | 'hill'
  | 'park'
  | 'harbour'
  | 'beach'
  | 'sight'
  | 'station'
  | 'airport'
  | 'bridge'
  | 'shop'

export interface Label extends Point {
  text: string
  look: Look
  /** The first and last zoom that may show it. */
  from: number
  to: number
  /** For users the app writes these itself, over whatever map. */
  byApp?: boolean
}

function label(text: string, lng: number, lat: number, look: Look, from: number, to = 18): Label {
  return { text, ...toPlane(lng, lat), look, from, to }
}

function seaNames(): Label[] {
  return Object.entries(seas).flatMap(([zoom, rows]) =>
    rows.map(([name, lng, lat]) => label(name, lng, lat, 'sea', Number(zoom), Number(zoom) + 5)),
  )
}

const greatestCities = ['北京', '上海', '广州', '成都']
/** Known far beyond their province though no capitals. */
const greatCities = ['厦门', '深圳', '青岛', '大连', '宁波', '苏州', '珠海', '汕头', '温州', '三亚', '烟台']

/** Prefectures and cities abroad; the long names of autonomous ones would cover their neighbours. */
function cityNames(): Label[] {
  const abroad = Object.entries(citiesByZoom).flatMap(([zoom, rows]) =>
    rows.map(([name, lng, lat]) =>
      label(name, lng, lat, Number(zoom) < 5 ? 'capital' : 'city', Number(zoom), 12),
    ),
  )
  const home = citiesOfDistricts.map(({ name: city, code, position: { lng, lat } }) => {
    const name = city.replace(/(市|地区|盟)$/, '')
    const isCapital = code.slice(2, 4) === '01' && city.endsWith('市')
    const isGreat = greatCities.includes(name)
    const look = isCapital || isGreat ? 'capital' : 'city'
    const from = greatestCities.includes(name) ? 3 : isCapital ? 4 : isGreat ? 5 : 6
    return label(name, lng, lat, look, from, 12)
  })
  return [...home, ...abroad].filter(({ text }) => text.length < 6)
}

function countyNames(): Label[] {
  return districts
    .filter(({ name }) => !landmarks.some(mark => name.startsWith(mark.name)))
    .map(({ name, position }) =>
      label(name, position.lng, position.lat, 'town', name.endsWith('区') ? 10 : 8, 14),
    )
}

/** For each kind of landmark how it is written and from which zoom on. */
const looks: Record<string, [look: Look, from: number, to?: number]> = {
  city: ['city', 9, 13],
  district: ['town', 10, 13],
  town: ['village', 11, 16],
  island: ['island', 11],
  bay: ['water', 10, 15],
  strait: ['water', 12, 16],
  estuary: ['water', 11, 15],
  lake: ['water', 12],
  reservoir: ['water', 11],
  harbour: ['harbour', 13],
  beach: ['beach', 13],
  cape: ['hill', 12],
  hill: ['hill', 12],
  park: ['park', 13],
  sight: ['sight', 14],
  station: ['station', 12],
  airport: ['airport', 11],
}

function landmarkNames(): Label[] {
  return landmarks.flatMap(({ name, kind, position }) => {
    const [look, from, to] = looks[kind] ?? []
    const isPrefecture = kind === 'city' && cityNames().some(({ text }) => text === name)
    const isWater = kind === 'lake' || kind === 'reservoir'
    return look && from && !isPrefecture
      ? [{ ...label(name, position.lng, position.lat, look, from, to), byApp: isWater }]
      : []
  })
}

function lakeNames(): Label[] {
  return lakes
    .filter(({ name }) => name && !landmarks.some(mark => mark.name === name))
    .map(({ name, areaKm2, center }) => ({
      ...label(name, center.lng, center.lat, 'water', areaKm2 > 1500 ? 6 : areaKm2 > 300 ? 7 : 9, 15),
      byApp: true,
    }))
}

/** Important names first: they get the room that two of them would need. */
export const labels: Label[] = [
  ...seaNames(),
  ...cityNames(),
  ...landmarkNames(),
  ...lakeNames(),
  ...countyNames(),
  ...markets.map(([name, lng, lat]) => ({ ...label(name, lng, lat, 'shop', 15), byApp: true })),
].sort((a, b) => a.from - b.from)

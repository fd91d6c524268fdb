import type { Box, Wgs84 } from '../../../src/base/coordinates'
import { kindsOfPlaces, type PlaceKind, placeKind } from '../../../src/shared/placeKind'
import type { Place, Places } from '../../places/places'
import { addressOf } from '../geography/addresses'
import { cities } from '../geography/cities'
import { districts } from '../geography/districts'
import { landmarks } from '../geography/landmarks'
import { lakes, rivers } from '../geography/waters'
import { tideStations } from '../tides/tideStations'

/** Anything with a name that a search can find. */
export interface Findable {
  id: string
  /** The app's number for kinds of places; 0 for a mere name on the map. */
  type: number
  typeName: string
  /** Of the picture that the app shows beside it. */
  icon: string
  name: string
  position: Wgs84
  address: string
  otherNames?: readonly string[]
  /** All of a water, however long it is. */
  box?: Box<'wgs84'>
  /** The town whose piece of a long water is meant. */
  near?: Wgs84
}

/** Second names of waters, and those of a stretch. */
const otherNames: Record<string, string> = {
  长江: '扬子江 川江',
  汉江: '汉水 襄河',
  钱塘江: '富春江 新安江 之江',
  桂江: '漓江',
  西江: '浔江',
  郁江: '邕江',
  吴淞江: '苏州河',
  沅江: '沅水',
  资水: '资江',
  湘江: '湘水',
  京杭大运河: '大运河 京杭运河',
  千岛湖: '新安江水库',
  新丰江水库: '万绿湖',
  柘林水库: '庐山西海 柘林湖',
  安康水库: '瀛湖',
  松花湖: '丰满水库',
  微山湖: '南四湖 昭阳湖 独山湖',
  呼伦湖: '达赉湖 呼伦池',
  纳木错: '纳木措',
  羊卓雍错: '羊卓雍措 羊湖',
  色林错: '色林措',
  玛旁雍错: '玛旁雍措',
}

const landmarkNames: Record<string, string> = {
  town: '乡镇',
  island: '岛屿',
  bay: '海湾',
  strait: '水道',
  estuary: '河口',
  sea: '海域',
  harbour: '港口',
  beach: '沙滩',
  cape: '海角',
  hill: '山峰',
  park: '公园',
  sight: '景点',
  station: '车站',
  airport: '机场',
}

function ofKind(type: PlaceKind) {
  const { label, icon } = kindsOfPlaces[type]
  return { type, typeName: label, icon: `/static/images/pointIcon/${icon}.png` }
}

const mereName = (typeName: string) => ({ type: 0, typeName, icon: '' })

/** Of a lake or river in several pieces one is found for all. */
const waters = [
  ...lakes.filter(({ name }, i) => name && lakes.findIndex(other => other.name === name) === i),
  ...rivers.filter(({ name, id, wholeId }) => name && id === wholeId),
].map(water => {
  const { id, name, center } = water
  return {
    ...ofKind(placeKind.water),
    id: String(id),
    name,
    otherNames: otherNames[name]?.split(' '),
    position: center,
    address: addressOf({ name, position: center }),
    box: boxAround(
      'line' in water
        ? rivers.filter(({ wholeId }) => wholeId === id).map(({ line }) => line)
        : lakes.filter(lake => lake.name === name).map(({ rings }) => rings[0]!),
    ),
  }
})

function boxAround(lines: [lng: number, lat: number][][]): Box<'wgs84'> {
  const box = { west: 180, south: 90, east: -180, north: -90, system: 'wgs84' as const }
  for (const [lng, lat] of lines.flat()) {
    box.west = Math.min(box.west, lng)
    box.south = Math.min(box.south, lat)
    box.east = Math.max(box.east, lng)
    box.north = Math.max(box.north, lat)
  }
  return box
}

export const asFindable = ({ id, kind, name, position, address }: Place): Findable => ({
  ...ofKind(kind),
  id: String(id),
  name,
  position,
  address,
})

/** Places and all that geography names. */
export const findablesWith = (places: Places): Findable[] => [...places.all().map(asFindable), ...ofGeography]

export const ofGeography: Findable[] = [
  ...tideStations.map(({ stationNo, name, position }) => ({
    ...ofKind(placeKind.tideStation),
    id: stationNo,
    name,
    position,
    address: addressOf({ name, position }),
  })),
  ...waters,
  // Lakes, bridges and their like are found as what they are.
  ...landmarks.flatMap(({ name, kind, position }) =>
    kind === 'city' || kind === 'district' || waters.some(water => water.name === name)
      ? []
      : [
          {
            ...mereName(landmarkNames[kind] ?? '地名'),
            id: `${kind}-${name}`,
            name,
            position,
            address: addressOf({ name, position }),
          },
        ],
  ),
]

/** Cities and districts: found as names on the map, though nobody can follow them. */
export const townsAsFound: Findable[] = [
  ...cities.map(({ name, code, province = '', position }) => ({
    ...mereName('城市'),
    id: code ?? `city-${name}`,
    name,
    position,
    address: province === name ? '' : province,
  })),
  ...districts
    .filter(({ name, city }) => name !== city)
    .map(({ code, name, city, province, position }) => ({
      ...mereName('区县'),
      id: code,
      name,
      position,
      address: province === city ? city : `${province}${city}`,
    })),
]

import { convertCoordinates, type Position, type Wgs84 } from '../../../src/common/coordinates'
import { haversineMeters } from '../../../src/common/distance'
import { PLACE_KINDS, type Place, type Places } from '../../places/places'
import { addressOf } from '../geography/addresses'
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
}

const KINDS: Record<number, [typeName: string, icon: string]> = {
  [PLACE_KINDS.spot]: ['钓点', 'yediao'],
  [PLACE_KINDS.ground]: ['钓场', 'heikeng'],
  [PLACE_KINDS.bridge]: ['桥梁', 'qiao'],
  [PLACE_KINDS.qualityStation]: ['水质站点', 'shuizhi'],
  [PLACE_KINDS.levelStation]: ['水文站点', 'shuiwen'],
  [PLACE_KINDS.tideStation]: ['潮汐观测站', 'chaoxida'],
  [PLACE_KINDS.shop]: ['渔具店', 'yujudian'],
  [PLACE_KINDS.market]: ['菜市场', 'caishichang'],
}

const LANDMARK_NAMES: Record<string, string> = {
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

const ofKind = (type: number) => {
  const [typeName, icon] = KINDS[type]!
  return { type, typeName, icon: `/static/images/pointIcon/${icon}.png` }
}

const waterKind = { type: 1, typeName: '水域', icon: '/static/images/pointIcon/shuiyu.png' }

const waters = [...lakes, ...rivers]
  .filter(({ name }, i, all) => name && all.findIndex(other => other.name === name) === i)
  .map(({ id, name, center }) => ({
    ...waterKind,
    id: String(id),
    name,
    position: center,
    address: addressOf(center),
  }))

const asFindable = ({ id, kind, name, position, address }: Place): Findable => ({
  ...ofKind(kind),
  id: String(id),
  name,
  position,
  address,
})

/** Places and all that geography names. */
export const findablesWith = (places: Places): Findable[] => [...places.all().map(asFindable), ...ofGeography]

const ofGeography: Findable[] = [
  ...tideStations.map(({ stationNo, name, position }) => ({
    ...ofKind(PLACE_KINDS.tideStation),
    id: stationNo,
    name,
    position,
    address: addressOf(position),
  })),
  ...waters,
  // Lakes, bridges and their like are found as what they are.
  ...landmarks.flatMap(({ name, kind, position }) =>
    waters.some(water => water.name === name)
      ? []
      : [
          {
            id: `${kind}-${name}`,
            type: 0,
            typeName: LANDMARK_NAMES[kind] ?? '地名',
            icon: '',
            name,
            position,
            address: addressOf(position),
          },
        ],
  ),
]

/** District names count as places too, though not as something to fish at. */
export const districtsAsFound: Findable[] = districts.map(({ code, name, city, province, position }) => ({
  id: code,
  type: 0,
  typeName: '地名',
  icon: '',
  name,
  position,
  address: province === city ? `${city}${name}` : `${province}${city}${name}`,
}))

export interface Found extends Findable {
  /** Missing when nobody said from where. */
  metres?: number
}

/** Names or addresses that hold the keyword: nearest first, those with the name before the others. */
export function find(keyword: string, among: readonly Findable[], from?: Position): Found[] {
  const words = keyword.toLowerCase().split(/\s+/).filter(Boolean)
  const at = from && convertCoordinates(from, 'wgs84')
  const has = (text: string) => words.every(word => text.toLowerCase().includes(word))
  const rank = ({ name }: Findable) => (has(name) ? 0 : 1)
  return among
    .filter(({ name, typeName, address }) => words.length > 0 && has(`${name} ${typeName} ${address}`))
    .map(item => ({ ...item, metres: at && haversineMeters(at, item.position) }))
    .sort((a, b) => rank(a) - rank(b) || (a.metres ?? 0) - (b.metres ?? 0))
}

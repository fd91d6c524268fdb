import { byKind, kindsOfPlaces, placeKind } from '../../../src/shared/placeKind'

interface Category {
  id: number
  name: string
  des: string
}

/** In which group each kind of places can be switched on the map, and what is said of it there. */
const switches = byKind<[group: 'spots' | 'stations' | 'around', des: string] | 'none'>({
  // Rivers and lakes have a switch each.
  [placeKind.water]: 'none',
  [placeKind.spot]: ['spots', '野钓点位'],
  [placeKind.fishingGround]: ['spots', '收费钓场'],
  [placeKind.bridge]: ['spots', '跨水桥梁'],
  [placeKind.catch]: ['spots', '钓友晒出的渔获'],
  [placeKind.qualityStation]: ['stations', '水质监测站'],
  [placeKind.levelStation]: ['stations', '水位观测站'],
  [placeKind.tideStation]: ['stations', '潮汐预报站'],
  [placeKind.shop]: ['around', '渔具与鱼饵'],
  [placeKind.market]: ['around', '水产与菜市场'],
  // The user's own are always there.
  [placeKind.marker]: 'none',
})

const kindsIn = (group: string): Category[] =>
  Object.entries(switches).flatMap(([kind, entry]) =>
    entry[0] === group ? [{ id: Number(kind), name: kindsOfPlaces[Number(kind)]!.label, des: entry[1] }] : [],
  )

/** What can be switched on the map, under the app's numbers. */
export const layerCategories = [
  group({ id: 1, name: '水域', des: '江河湖库' }, [
    { id: 6, name: '河流', des: '河流与运河' },
    { id: 7, name: '湖库', des: '湖泊与水库' },
  ]),
  group({ id: 2, name: '钓点', des: '可以下竿的地方' }, kindsIn('spots')),
  group({ id: 3, name: '站点', des: '水质、水文与潮汐' }, kindsIn('stations')),
  group({ id: 4, name: '周边', des: '补给与鲜货' }, kindsIn('around')),
]

function group(category: Category, children: Category[]) {
  const shown = { icon: '', show: 1 }
  return { ...category, ...shown, subList: children.map(child => ({ ...child, ...shown, subList: [] })) }
}

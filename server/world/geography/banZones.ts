import { convertCoordinates, type Position, type Wgs84 } from '../../../src/base/coordinates'
import {
  allYear,
  closedTag,
  closedText,
  isInSeason,
  type Season,
  type SeasonNotes,
  seasonNotes,
} from '../../../src/shared/season'
import { districtCodeAt } from './districtOutlines'
import { readGeography } from './geographyFiles'
import { covers, metresToLine } from './outlines'
import { lakes, rivers } from './waters'

type Ring = [lng: number, lat: number][]

/** Codes and colours as the app's own table has them. */
export const banTypes = {
  national: { fillColor: '#D32F2F', borderColor: '#B71C1C' },
  provincial: { fillColor: '#E53935', borderColor: '#C62828' },
  protected: { fillColor: '#8E24AA', borderColor: '#6A1B9A' },
  source: { fillColor: '#1E88E5', borderColor: '#1565C0' },
  municipal: { fillColor: '#EF5350', borderColor: '#E53935' },
}

export interface BanZone {
  id: number
  name: string
  typeCode: keyof typeof banTypes
  province: string
  season: Season
  /** What it is a part of, where nobody knows the shore to the metre. */
  water?: string
  /** Parts of it are closed all year, and nobody has drawn them. */
  hasClosedParts?: true
  /** Each a shore and its islands. */
  polygons: Ring[][]
}

/** Without a season, the ban holds all year. */
type Row = Omit<BanZone, 'id' | 'season' | 'polygons'> & Partial<Pick<BanZone, 'season' | 'polygons'>>

const lake = (name: string) => [lakes.find(lake => lake.name === name)!.rings]

/** By the zone's name: outlines without the land and islands inside; a long river comes in pieces of a degree. */
const outlines = readGeography<Record<string, Ring[][]>>('ban-zones')

/** In spring nobody may fish in any natural water of 四川 and 重庆, nor in 淮河. */
const spring: Season = '03-01/06-30'
const closedRivers = readGeography<{ name: string; province: string; polygons: Ring[][] }[]>('closed-rivers')

/** Real zones in rough outline, no legal advice; the parks' and bridges' own bans are made up. */
const rows: Row[] = [
  // Down to 122°15′ E, by the ministry's notice of 2020.
  { name: '长江干流十年禁渔区', typeCode: 'national', province: '长江流域', water: '长江' },
  // 金沙江 from the dam of 向家坝, 岷江 from 月波, 沱江 from 胡市, and 赤水河 as far up as it is drawn.
  ...['长江', '金沙江', '岷江', '沱江', '赤水河'].map(
    (water): Row => ({
      name: `长江上游珍稀特有鱼类国家级自然保护区（${water}）`,
      typeCode: 'national',
      province: '长江上游',
      water,
    }),
  ),
  {
    name: '鄱阳湖十年禁渔区',
    typeCode: 'national',
    province: '江西省',
    water: '鄱阳湖',
    polygons: lake('鄱阳湖'),
  },
  {
    name: '洞庭湖十年禁渔区',
    typeCode: 'national',
    province: '湖南省',
    water: '洞庭湖',
    polygons: [...lake('东洞庭湖'), ...lake('南洞庭湖'), ...outlines.洞庭湖十年禁渔区!],
  },
  // For 裸鲤, by the province's notice of 2021.
  {
    name: '青海湖封湖育鱼区（至2030年）',
    typeCode: 'provincial',
    province: '青海省',
    water: '青海湖',
    polygons: lake('青海湖'),
  },
  { name: '布哈河封河育鱼区（至2030年）', typeCode: 'provincial', province: '青海省', water: '布哈河' },
  {
    name: '厦门中华白海豚保护区（西海域）',
    typeCode: 'national',
    province: '福建省',
  },
  {
    name: '厦门文昌鱼保护区（黄厝海域）',
    typeCode: 'national',
    province: '福建省',
  },
  {
    name: '九龙江口红树林保护区',
    typeCode: 'provincial',
    province: '福建省',
  },
  {
    name: '官井洋大黄鱼繁殖保护区',
    typeCode: 'protected',
    province: '福建省',
    season: '05-01/08-16',
  },
  {
    name: '同安湾蛏蛤种苗保护区',
    typeCode: 'protected',
    province: '福建省',
    season: '04-01/07-31',
  },
  {
    name: '太湖银鱼保护区',
    typeCode: 'protected',
    province: '江苏省',
    season: '02-01/08-31',
    hasClosedParts: true,
    polygons: lake('太湖'),
  },
  { name: '密云水库饮用水源保护区', typeCode: 'source', province: '北京市', polygons: lake('密云水库') },
  { name: '汀溪水库饮用水源保护区', typeCode: 'source', province: '福建省', polygons: lake('汀溪水库') },
  { name: '石兜水库饮用水源保护区', typeCode: 'source', province: '福建省', polygons: lake('石兜水库') },
  { name: '湖边水库饮用水源保护区', typeCode: 'source', province: '福建省', polygons: lake('湖边水库') },
  { name: '筼筜湖禁钓区', typeCode: 'municipal', province: '福建省', polygons: lake('筼筜湖') },
  // By its administration's notice of 8 April 2021.
  { name: '巢湖禁钓区', typeCode: 'provincial', province: '安徽省', polygons: lake('巢湖') },
  // As of 2017: its members fish from numbered places, with a permit.
  {
    name: '西湖（仅限持证会员在苏堤定点垂钓）',
    typeCode: 'municipal',
    province: '浙江省',
    polygons: lake('西湖'),
  },
  {
    name: '东湖（仅小潭湖、后湖青王公路沿线和远离绿道的汤菱湖可钓）',
    typeCode: 'municipal',
    province: '湖北省',
    polygons: lake('东湖'),
  },
  ...['泸沽湖', '邛海'].map(
    (name): Row => ({
      name: `${name}春季禁钓区`,
      typeCode: 'provincial',
      province: '四川省',
      season: spring,
      polygons: lake(name),
    }),
  ),
  ...closedRivers.map(
    ({ name, ...where }): Row => ({
      ...where,
      name: `${name}春季禁钓区`,
      typeCode: 'provincial',
      season: spring,
      water: name,
    }),
  ),
]

export const banZones: BanZone[] = rows.map((row, i) => ({
  id: 300001 + i,
  polygons: outlines[row.name] ?? [],
  season: allYear,
  ...row,
}))

let entered = (): readonly BanZone[] => []

/** What the operator forbids goes beside them, from the next question on. */
export function alsoClosed(read: typeof entered) {
  entered = read
}

export const allBanZones = () => [...banZones, ...entered()]

/** Metres: whoever stands at the water's edge fishes in it. */
const edge = 50

/** On whose water a place lies, above it or at its edge. */
function zonesAt(place: Position): BanZone[] {
  const at = convertCoordinates(place, 'wgs84')
  const isThere = (rings: Ring[]) =>
    covers(rings, at) || rings.some(ring => metresToLine(at, ring, edge) < edge)
  return allBanZones().filter(({ polygons }) => polygons.some(isThere))
}

/** Whether it is known when one may fish at a place. */
export const hasKnownRule = (place: Position, day: string) =>
  zonesAt(place).some(({ hasClosedParts, season }) => !hasClosedParts || isInSeason(season, day))

/** Whether nobody may fish at a place on a day of China, yyyy-MM-dd. */
export const isClosed = (place: Position, day: string): boolean =>
  zonesAt(place).some(({ season }) => isInSeason(season, day))

/** What whoever asks for advice at a closed place reads instead. */
export const closedTextAt = (place: Position, day: string) =>
  closedText(
    seasonNotes(
      zonesAt(place).map(({ season }) => season),
      day,
    ),
  )

/** Metres within which a water is meant: drawn rivers lie up to a kilometre beside the real ones. */
const beside = 1500

/** By the ministry's notice of 2019 closed to nets for ten years; where a rod is allowed, their provinces say. */
const netless = new Set(['金沙江', '大渡河', '岷江', '沱江', '嘉陵江', '乌江', '汉江'])

function closedWaterBeside(at: Wgs84, day: string): string {
  const isBeside = (line: Ring) => metresToLine(at, line, beside) < beside
  const inWords = (water: string, { until }: SeasonNotes = {}) =>
    `旁边的${water}${until ? `禁渔${until}` : '全年禁渔'}，岸边是否可钓以告示为准`
  const closed = banZones.find(
    ({ water, season, polygons }) => water && isInSeason(season, day) && polygons.flat().some(isBeside),
  )
  if (closed) return inWords(closed.water!, seasonNotes([closed.season], day))
  const river = rivers.find(({ name, line }) => netless.has(name) && isBeside(line))
  return river ? inWords(river.name) : ''
}

/** What to know before any advice at a place that isn't closed itself; empty where nothing is known. */
export function fishingRuleAt(place: Position, day: string): string {
  const at = convertCoordinates(place, 'wgs84')
  // What 四川 and 重庆 say of all their waters, also of those without a name or a zone.
  const isStrict = /^5[01]/.test(districtCodeAt(at) ?? '')
  if (isStrict && isInSeason(spring, day))
    return `天然水域禁钓${seasonNotes([spring], day).until}，只能去养殖鱼塘`
  return [closedWaterBeside(at, day), isStrict && '天然水域限一人一竿一线，钩尖不超过两个']
    .filter(Boolean)
    .join('；')
}

/** The names of zones by the sea, so many metres around at most, where nobody may fish or gather that day. */
export const closedShoresAround = (place: Wgs84, metres: number, day: string): string[] =>
  banZones
    .filter(({ name, season }) => outlines[name] && isInSeason(season, day))
    .filter(({ polygons }) => polygons.flat().some(ring => metresToLine(place, ring, metres) < metres))
    .map(({ name }) => name)

/** What the tags of such a place begin with; nothing where fishing is allowed. */
export const closingTags = (place: Position, day: string) => (isClosed(place, day) ? [closedTag] : [])

import { convertCoordinates, type Position, type Wgs84 } from '../../../src/base/coordinates'
import { closedTag } from '../../../src/waters/closedTag'
import { readGeography } from './geographyFiles'
import { covers, metresToLine } from './outlines'
import { lakes } from './waters'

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
  /** First and last day of the ban, "MM-DD"; missing when it holds all year. */
  season?: [from: string, to: string]
  /** Each a shore and its islands. */
  polygons: Ring[][]
}

type Row = Omit<BanZone, 'id' | 'polygons'> & Partial<Pick<BanZone, 'polygons'>>

const lake = (name: string) => [lakes.find(lake => lake.name === name)!.rings]

/** By the zone's name: outlines without the land and islands inside; a long river comes in pieces of a degree. */
const outlines = readGeography<Record<string, Ring[][]>>('ban-zones')

/** Real zones in rough outline, no legal advice; the parks' and bridges' own bans are made up. */
const rows: Row[] = [
  { name: '长江干流十年禁渔区', typeCode: 'national', province: '长江流域' },
  { name: '鄱阳湖十年禁渔区', typeCode: 'national', province: '江西省', polygons: lake('鄱阳湖') },
  { name: '洞庭湖十年禁渔区', typeCode: 'national', province: '湖南省', polygons: lake('东洞庭湖') },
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
    season: ['05-01', '08-16'],
  },
  {
    name: '同安湾蛏蛤种苗保护区',
    typeCode: 'protected',
    province: '福建省',
    season: ['04-01', '07-31'],
  },
  {
    name: '太湖银鱼保护区',
    typeCode: 'protected',
    province: '江苏省',
    season: ['02-01', '08-31'],
    polygons: lake('太湖'),
  },
  { name: '千岛湖饮用水源保护区', typeCode: 'source', province: '浙江省', polygons: lake('千岛湖') },
  { name: '汀溪水库饮用水源保护区', typeCode: 'source', province: '福建省', polygons: lake('汀溪水库') },
  { name: '石兜水库饮用水源保护区', typeCode: 'source', province: '福建省', polygons: lake('石兜水库') },
  { name: '湖边水库饮用水源保护区', typeCode: 'source', province: '福建省', polygons: lake('湖边水库') },
  { name: '筼筜湖禁钓区', typeCode: 'municipal', province: '福建省', polygons: lake('筼筜湖') },
  // By its administration's notice of 8 April 2021.
  { name: '巢湖禁钓区', typeCode: 'provincial', province: '安徽省', polygons: lake('巢湖') },
]

export const banZones: BanZone[] = rows.map((row, i) => ({
  id: 300001 + i,
  polygons: outlines[row.name] ?? [],
  ...row,
}))

/** `day` is "MM-DD" in China. A season may run over the turn of the year. */
export function isBannedOn({ season }: BanZone, day: string): boolean {
  if (!season) return true
  const [from, to] = season
  return from <= to ? day >= from && day <= to : day >= from || day <= to
}

const monthAndDay = (day: string) => day.slice('2026-'.length)

/** Metres: whoever stands at the water's edge fishes in it. */
const edge = 50

/** Whether nobody may fish at a place on a day of China, yyyy-MM-dd: on closed water, above it or at its edge. */
export function isClosed(place: Position, day: string): boolean {
  const at = convertCoordinates(place, 'wgs84')
  const isThere = (rings: Ring[]) =>
    covers(rings, at) || rings.some(ring => metresToLine(at, ring, edge) < edge)
  return banZones.some(zone => isBannedOn(zone, monthAndDay(day)) && zone.polygons.some(isThere))
}

/** The names of zones by the sea, so many metres around at most, where nobody may fish or gather that day. */
export const closedShoresAround = (place: Wgs84, metres: number, day: string): string[] =>
  banZones
    .filter(zone => outlines[zone.name] && isBannedOn(zone, monthAndDay(day)))
    .filter(({ polygons }) => polygons.flat().some(ring => metresToLine(place, ring, metres) < metres))
    .map(({ name }) => name)

/** What the tags of such a place begin with; nothing where fishing is allowed. */
export const closingTags = (place: Position, day: string) => (isClosed(place, day) ? [closedTag] : [])

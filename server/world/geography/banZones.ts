import { lakes, riverAreas } from './waters'

type Ring = [lng: number, lat: number][]

/** Codes and colours as the app's own table has them. */
export const BAN_TYPES = {
  national: { fillColor: '#D32F2F', borderColor: '#B71C1C' },
  provincial: { fillColor: '#E53935', borderColor: '#C62828' },
  protected: { fillColor: '#8E24AA', borderColor: '#6A1B9A' },
  source: { fillColor: '#1E88E5', borderColor: '#1565C0' },
  municipal: { fillColor: '#EF5350', borderColor: '#E53935' },
}

export interface BanZone {
  id: number
  name: string
  typeCode: keyof typeof BAN_TYPES
  province: string
  /** First and last day of the ban, "MM-DD"; missing when it holds all year. */
  season?: [from: string, to: string]
  rings: Ring[]
}

type Row = Omit<BanZone, 'id'>

const lakeRings = (name: string) => lakes.find(lake => lake.name === name)!.rings.slice(0, 1)

const yangtze = riverAreas.filter(({ name }) => name === '长江').flatMap(({ rings }) => rings)

/** Real zones in rough outline, no legal advice; the parks' and bridges' own bans are made up. */
const rows: Row[] = [
  { name: '长江干流十年禁渔区', typeCode: 'national', province: '长江流域', rings: yangtze },
  { name: '鄱阳湖十年禁渔区', typeCode: 'national', province: '江西省', rings: lakeRings('鄱阳湖') },
  { name: '洞庭湖十年禁渔区', typeCode: 'national', province: '湖南省', rings: lakeRings('东洞庭湖') },
  {
    name: '厦门中华白海豚保护区（西海域）',
    typeCode: 'national',
    province: '福建省',
    rings: [
      [
        [118.0475, 24.5175],
        [118.0712, 24.5098],
        [118.0705, 24.4862],
        [118.0642, 24.4702],
        [118.0505, 24.4735],
        [118.0472, 24.4905],
        [118.0475, 24.5175],
      ],
    ],
  },
  {
    name: '厦门文昌鱼保护区（黄厝海域）',
    typeCode: 'national',
    province: '福建省',
    rings: [
      [
        [118.1532, 24.4382],
        [118.1852, 24.4608],
        [118.2105, 24.4452],
        [118.1802, 24.4202],
        [118.1532, 24.4382],
      ],
    ],
  },
  {
    name: '九龙江口红树林保护区',
    typeCode: 'provincial',
    province: '福建省',
    rings: [
      [
        [117.8952, 24.4482],
        [117.9252, 24.4442],
        [117.9352, 24.4302],
        [117.9052, 24.4302],
        [117.8952, 24.4482],
      ],
    ],
  },
  {
    name: '官井洋大黄鱼繁殖保护区',
    typeCode: 'protected',
    province: '福建省',
    season: ['05-01', '08-16'],
    rings: [
      [
        [119.7802, 26.6802],
        [119.8602, 26.6902],
        [119.9102, 26.6202],
        [119.8402, 26.5602],
        [119.7702, 26.6002],
        [119.7802, 26.6802],
      ],
    ],
  },
  {
    name: '同安湾蛏蛤种苗保护区',
    typeCode: 'protected',
    province: '福建省',
    season: ['04-01', '07-31'],
    rings: [
      [
        [118.1452, 24.6152],
        [118.1652, 24.6252],
        [118.1802, 24.6052],
        [118.1602, 24.5952],
        [118.1452, 24.6152],
      ],
    ],
  },
  {
    name: '太湖银鱼保护区',
    typeCode: 'protected',
    province: '江苏省',
    season: ['02-01', '08-31'],
    rings: lakeRings('太湖'),
  },
  { name: '千岛湖饮用水源保护区', typeCode: 'source', province: '浙江省', rings: lakeRings('千岛湖') },
  { name: '汀溪水库饮用水源保护区', typeCode: 'source', province: '福建省', rings: lakeRings('汀溪水库') },
  { name: '石兜水库饮用水源保护区', typeCode: 'source', province: '福建省', rings: lakeRings('石兜水库') },
  { name: '湖边水库饮用水源保护区', typeCode: 'source', province: '福建省', rings: lakeRings('湖边水库') },
  { name: '筼筜湖禁钓区', typeCode: 'municipal', province: '福建省', rings: lakeRings('筼筜湖') },
]

export const banZones: BanZone[] = rows.map((row, i) => ({ id: 300001 + i, ...row }))

/** `day` is "MM-DD" in China. A season may run over the turn of the year. */
export function isBannedOn({ season }: BanZone, day: string): boolean {
  if (!season) return true
  const [from, to] = season
  return from <= to ? day >= from && day <= to : day >= from || day <= to
}

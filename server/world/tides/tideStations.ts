import { convertCoordinates, type Wgs84, wgs84 } from '../../../src/base/coordinates'
import { nearest } from '../geography/districts'
import type { SkyPlace } from '../sky/climate'
import estimated from './estimatedPorts.json'
import measured from './harmonicConstants.json'

export interface TideStation {
  stationNo: string
  name: string
  position: Wgs84
  /** Where nobody has measured the tides, a model of the sea tells them: roughly in river mouths and between islands. */
  accuracy: 'measured' | 'estimated' | 'rough'
  /** Degrees that the flood runs towards, roughly, from the lie of the coast; the ebb runs back. */
  floodTowards?: number
}

type Row = [name: string, lat: number, lng: number, floodTowards: number]

const rows: Row[] = [
  ['大连', 38.925, 121.658, 280],
  ['老虎滩', 38.867, 121.683, 265],
  ['石臼所', 35.383, 119.55, 205],
  ['连云港', 34.75, 119.417, 255],
  ['吕四', 32.133, 121.617, 300],
  ['坎门', 28.088, 121.282, 310],
  ['基隆', 25.157, 121.745, 125],
  ['平良', 24.8133, 125.2783, 150],
  ['与那国', 24.4522, 122.9419, 90],
  ['厦门', 24.45, 118.067, 345],
  ['石垣', 24.333, 124.15, 60],
  ['汕尾', 22.75, 115.35, 270],
  ['高雄', 22.615, 120.282, 325],
  ['香港', 22.3, 114.217, 290],
  ['澳门', 22.167, 113.55, 340],
  ['闸坡', 21.583, 111.833, 300],
  ['北海', 21.483, 109.083, 20],
  ['涂山', 20.667, 106.817, 320],
  ['海口', 20.017, 110.283, 255],
  ['东方', 19.1, 108.617, 350],
  ['库里毛', 18.017, 120.483, 10],
]

const roughPorts = ['天津', '上海', '南汇', '嘉兴', '宁波', '舟山', '普陀', '嵊泗', '乌石', '临高']

/** The order of each kind makes its numbers: add new ports at the end. */
export const tideStations: TideStation[] = [
  ...rows.map(([name, lat, lng, floodTowards], i) => ({
    stationNo: String(15001 + i),
    name,
    position: wgs84(lat, lng),
    accuracy: 'measured' as const,
    floodTowards,
  })),
  ...Object.entries(estimated.ports).map(([name, { lat, lng }], i) => ({
    stationNo: String(15101 + i),
    name,
    position: wgs84(lat, lng),
    accuracy: roughPorts.includes(name) ? ('rough' as const) : ('estimated' as const),
  })),
]

/** Metres. Ports 70 km apart may have high water more than an hour apart, those 150 km apart several hours. */
const sameTides = 50_000

/** The port whose tides hold at a place, too; none on coasts far from all of them. */
export function tideStationFor(place: SkyPlace): TideStation | undefined {
  const at = convertCoordinates({ ...place, system: place.system ?? 'wgs84' }, 'wgs84')
  const { item, metres } = nearest(tideStations, at)!
  return metres <= sameTides ? item : undefined
}

interface PortConstants {
  /** Metres from the lowest tide that the port can have up to its mean water. */
  meanLevel: number
  /** Metres and degrees, by the tidal wave's name. */
  constituents: Record<string, number[]>
}

const ports: Record<string, PortConstants> = { ...measured.ports, ...estimated.ports }

export function harmonicsOf({ name }: TideStation) {
  const { meanLevel, constituents } = ports[name]!
  const waves = Object.entries(constituents).map(([name, [amplitude = 0, phase = 0]]) => ({
    name,
    amplitude,
    phase,
  }))
  return { meanLevel, waves }
}

/**
 * Metres: when the water stands lower, the flats lie bare. Nobody has measured them here, so they reach as high as on
 * most coasts, a little above the middle between the lowest tide and the mean water.
 */
export const flatsOf = (station: TideStation): number => 0.55 * harmonicsOf(station).meanLevel

/** Whether the water rises and falls once on most days, not twice. */
export function hasOneTideADay({ name }: TideStation): boolean {
  const heightOf = (wave: string) => ports[name]?.constituents[wave]?.[0] ?? 0
  return heightOf('K1') + heightOf('O1') > 2 * (heightOf('M2') + heightOf('S2'))
}

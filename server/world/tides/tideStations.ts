import { stationsById } from '@neaps/tide-database'
import { type Wgs84, wgs84 } from '../../../src/common/coordinates'

export interface TideStation {
  stationNo: string
  name: string
  position: Wgs84
  /** The record of the tide database that holds the port's harmonic constants. */
  record: string
  /** Degrees that the flood runs towards, roughly, from the lie of the coast; the ebb runs back. */
  floodTowards: number
}

type Row = [record: string, name: string, lat: number, lng: number, floodTowards: number]

const rows: Row[] = [
  ['dalian-630a-chn-uhslc_rq', '大连', 38.925, 121.658, 280],
  ['laohutan-631a-chn-uhslc_rq', '老虎滩', 38.867, 121.683, 265],
  ['shijiusuo-642a-chn-uhslc_rq', '石臼所', 35.383, 119.55, 205],
  ['lianyungang-639a-chn-uhslc_rq', '连云港', 34.75, 119.417, 255],
  ['lusi-633a-chn-uhslc_rq', '吕四', 32.133, 121.617, 300],
  ['kanmen-632a-chn-uhslc_rq', '坎门', 28.088, 121.282, 310],
  ['keelung-341-twn-uhslc_fd', '基隆', 25.157, 121.745, 125],
  ['hirarako-0151-jpn-jodc_pahb', '平良', 24.8133, 125.2783, 150],
  ['yonaguni-ma76-jpn-jodc_jma', '与那国', 24.4522, 122.9419, 90],
  ['xiamen-376a-chn-uhslc_rq', '厦门', 24.45, 118.067, 345],
  ['ishigaki-365-jpn-uhslc_fd', '石垣', 24.333, 124.15, 60],
  ['shanwei-641a-chn-uhslc_rq', '汕尾', 22.75, 115.35, 270],
  ['kaohsiung-340-twn-uhslc_fd', '高雄', 22.615, 120.282, 325],
  ['hong_kong-329-hkg-uhslc_fd', '香港', 22.3, 114.217, 290],
  ['macau-338a-prt-uhslc_rq', '澳门', 22.167, 113.55, 340],
  ['zhapo-635a-chn-uhslc_rq', '闸坡', 21.583, 111.833, 300],
  ['beihai-636a-chn-uhslc_rq', '北海', 21.483, 109.083, 20],
  ['hon_dau-650a-vnm-uhslc_rq', '涂山', 20.667, 106.817, 320],
  ['haikou-638a-chn-uhslc_rq', '海口', 20.017, 110.283, 255],
  ['dongfang-637a-chn-uhslc_rq', '东方', 19.1, 108.617, 350],
  ['currimao-654-phl-uhslc_fd', '库里毛', 18.017, 120.483, 10],
]

/** The rows' order makes the numbers: add new ports at the end. */
export const tideStations: TideStation[] = rows.map(([record, name, lat, lng, floodTowards], i) => ({
  stationNo: String(15001 + i),
  name,
  position: wgs84(lat, lng),
  record: `ticon/${record}`,
  floodTowards,
}))

/** Who measured and analysed the port's tides, as the licence of the constants asks us to say. */
export function tideSourceOf(station: TideStation): string {
  return recordOf(station).attribution
}

export function recordOf(station: TideStation) {
  const record = stationsById.get(station.record)
  if (!record) throw new Error(`The tide database has no ${station.record}`)
  return record
}

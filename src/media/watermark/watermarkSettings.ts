import { convertCoordinates, type Gcj02 } from '../../base/coordinates'
import { dash, formatDate } from '../../common/format'
import { doubtText } from '../../location/locationFix'

/** In the order in which they are offered. */
export const colorPresets = {
  white: { label: '白色', colour: '#ffffff' },
  yellow: { label: '黄色', colour: '#ffeb3b' },
  mint: { label: '薄荷绿', colour: '#69f0ae' },
  cyan: { label: '青蓝', colour: '#80d8ff' },
  red: { label: '珊瑚红', colour: '#ff8a80' },
}
export type WatermarkColorPreset = keyof typeof colorPresets

/** What the stamp shows, in which colour and where. */
export interface WatermarkSettings {
  colorPreset: WatermarkColorPreset
  /** Wins over the preset. */
  customColour?: string
  showTime: boolean
  showCoordinates: boolean
  showAddress: boolean
  showBrand: boolean
  /** Shares of the photo's width and height between its edges and the stamp; missing until it is dragged. */
  leftFraction?: number
  bottomFraction?: number
}

export const firstSettings: WatermarkSettings = {
  colorPreset: 'white',
  showTime: true,
  showCoordinates: true,
  showAddress: true,
  showBrand: true,
}

export const watermarkTextColour = ({ customColour, colorPreset }: WatermarkSettings) =>
  customColour ?? colorPresets[colorPreset].colour

/** When and where a photo is taken. */
export interface Shot {
  time: Date
  /** The address is that of the position, or both are missing. */
  position?: Gcj02
  address?: string
  /** Metres, by which the position may be wrong. */
  accuracy?: number
  /** The phone still looks for the place. */
  isLocating?: boolean
}

export const formatWatermarkTime = (time: Date) => formatDate(time, 'yyyy-MM-dd HH:mm:ss')

function formatWatermarkCoordinate(value: number | undefined, [from, below]: [string, string]): string {
  return value === undefined ? dash : `${Math.abs(value).toFixed(6)}${value >= 0 ? from : below}`
}

export function coordinatesLine({ position, accuracy }: Pick<Shot, 'position' | 'accuracy'>): string {
  const measured = position && convertCoordinates(position, 'wgs84')
  const lat = formatWatermarkCoordinate(measured?.lat, ['N', 'S'])
  const lng = formatWatermarkCoordinate(measured?.lng, ['E', 'W'])
  return `Lat ${lat}  Lng ${lng}${measured ? `  WGS84${doubtText({ accuracy })}` : ''}`
}

export const addressLine = ({ address, isLocating }: Pick<Shot, 'address' | 'isLocating'>) =>
  address?.trim() || (isLocating ? '定位中...' : '未知位置')

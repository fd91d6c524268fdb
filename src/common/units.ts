import { dash } from './format'
import { windDirectionShortName } from './sky/words'

export type TemperatureUnit = 'celsius' | 'fahrenheit'
export type PressureUnit = 'hpa' | 'kpa' | 'mbar' | 'bar' | 'mmhg'
export type WindSpeedUnit = 'knot' | 'ms' | 'kmh' | 'mph'
export type DistanceUnit = 'km' | 'mi' | 'nm'

/** The user's choices, as the app's settings hold them. */
export interface WeatherUnits {
  temperatureUnit: TemperatureUnit
  pressureUnit: PressureUnit
  windSpeedUnit: WindSpeedUnit
  distanceUnit: DistanceUnit
}

interface Unit {
  label: string
  factor: number
  decimals: number
}

/** From hPa. */
const pressureUnits: Record<PressureUnit, Unit> = {
  hpa: { label: 'hPa', factor: 1, decimals: 1 },
  kpa: { label: 'kPa', factor: 0.1, decimals: 2 },
  mbar: { label: 'mbar', factor: 1, decimals: 1 },
  bar: { label: 'bar', factor: 0.001, decimals: 3 },
  mmhg: { label: 'mmHg', factor: 0.750061683, decimals: 1 },
}

/** From m/s. */
const windSpeedUnits: Record<WindSpeedUnit, Unit> = {
  knot: { label: 'kn', factor: 1.9438444924406, decimals: 1 },
  ms: { label: 'm/s', factor: 1, decimals: 1 },
  kmh: { label: 'km/h', factor: 3.6, decimals: 1 },
  mph: { label: 'mph', factor: 2.2369362920544, decimals: 1 },
}

/** From km. */
const distanceUnits: Record<DistanceUnit, Unit> = {
  km: { label: 'km', factor: 1, decimals: 1 },
  mi: { label: 'mi', factor: 0.621371192, decimals: 1 },
  nm: { label: 'nm', factor: 0.539956803, decimals: 1 },
}

/** Fixed decimals, without a minus sign before a zero. */
function decimal(value: number, decimals: number): string {
  return value.toFixed(decimals).replace(/^-(?=[0.]+$)/, '')
}

const inUnit = (value: number, unit: Unit) => decimal(value * unit.factor, unit.decimals)

const orDash = (value: number | undefined, write: (value: number) => string) =>
  value === undefined ? dash : write(value)

export function formatTemperature(celsius: number, unit: TemperatureUnit): string {
  return decimal(unit === 'fahrenheit' ? (celsius * 9) / 5 + 32 : celsius, 1)
}

export const temperatureUnitLabel = (unit: TemperatureUnit) => (unit === 'fahrenheit' ? '°F' : '°C')

export const temperatureOrDash = (celsius: number | undefined, unit: TemperatureUnit) =>
  orDash(celsius, value => formatTemperature(value, unit))

export const temperatureWithUnit = (celsius: number | undefined, unit: TemperatureUnit) =>
  orDash(celsius, value => formatTemperature(value, unit) + temperatureUnitLabel(unit))

/** For narrow cells: one end may be missing, the unit stands elsewhere. */
export function temperatureRange(min: number | undefined, max: number | undefined, unit: TemperatureUnit) {
  if (min === undefined && max === undefined) return dash
  return `${temperatureOrDash(min, unit)}~${temperatureOrDash(max, unit)}`
}

export function temperatureRangeWithUnit(range: { min?: number; max?: number }, unit: TemperatureUnit) {
  if (range.min === undefined || range.max === undefined) return dash
  return temperatureRange(range.min, range.max, unit) + temperatureUnitLabel(unit)
}

export const formatPressure = (hPa: number, unit: PressureUnit) =>
  `${inUnit(hPa, pressureUnits[unit])} ${pressureUnits[unit].label}`

export const pressureUnitLabel = (unit: PressureUnit) => pressureUnits[unit].label

export const pressureOrDash = (pascals: number | undefined, unit: PressureUnit) =>
  orDash(pascals, value => formatPressure(value / 100, unit))

export const pressureNumber = (pascals: number | undefined, unit: PressureUnit) =>
  orDash(pascals, value => inUnit(value / 100, pressureUnits[unit]))

export const windUnitLabel = (unit: WindSpeedUnit) => windSpeedUnits[unit].label

export const windSpeedText = (metresPerSecond: number | undefined, unit: WindSpeedUnit) =>
  orDash(metresPerSecond, value => inUnit(value, windSpeedUnits[unit]))

export const windSpeedWithUnit = (metresPerSecond: number | undefined, unit: WindSpeedUnit) =>
  orDash(metresPerSecond, value => `${inUnit(value, windSpeedUnits[unit])} ${windUnitLabel(unit)}`)

export const windSpeedInUnit = (kmh: number, unit: WindSpeedUnit) =>
  unit === 'kmh' ? kmh : (kmh / 3.6) * windSpeedUnits[unit].factor

/** "东南 135°" */
export function formatWindDirection(degrees: number | undefined): string {
  return orDash(degrees, value => {
    const angle = ((value % 360) + 360) % 360
    return `${windDirectionShortName(angle)} ${angle.toFixed(0)}°`
  })
}

export const humidityPercentNumber = (fraction: number | undefined) =>
  orDash(fraction, value => String(Math.round(value * 100)))

/** Humidity and cloud cover. */
export const humidityPercent = (fraction: number | undefined) =>
  orDash(fraction, value => `${Math.round(value * 100)}%`)

export const cloudPercent = humidityPercent

export const percentOrDash = (percent: number | undefined) => orDash(percent, value => `${value}%`)

export const precipitationIntensityText = (millimetresPerHour: number | undefined) =>
  orDash(millimetresPerHour, value => `${decimal(value, 1)} mm/h`)

export const distanceUnitLabel = (unit: DistanceUnit) => distanceUnits[unit].label

export const visibilityText = (km: number | undefined, unit: DistanceUnit) =>
  orDash(km, value => inUnit(value, distanceUnits[unit]))

export const visibilityWithUnit = (km: number | undefined, unit: DistanceUnit) =>
  orDash(km, value => `${inUnit(value, distanceUnits[unit])} ${distanceUnitLabel(unit)}`)

const airQualityLevels: [upTo: number, name: string][] = [
  [50, '优'],
  [100, '良'],
  [150, '轻度'],
  [200, '中度'],
  [300, '重度'],
]

export const aqiLevelText = (index: number | undefined) =>
  orDash(index, value => airQualityLevels.find(([upTo]) => value <= upTo)?.[1] ?? '严重')

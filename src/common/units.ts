import { map, optional } from '../base/readers'
import { km, numberIn } from '../shared/unitFactors'
import type { UserSettings } from '../store/userSettings'
import { dash } from './format'

/** What the user has chosen to read values in. */
export type Units = Pick<
  UserSettings,
  'temperatureUnit' | 'pressureUnit' | 'windSpeedUnit' | 'currentSpeedUnit' | 'distanceUnit' | 'lengthUnit'
>

/** A figure and its unit apart, as `ValueWithUnit` shows them. */
export interface Amount {
  value: string
  /** None when the value is missing. */
  unit?: string
}

/** Signs stand close to their figure, letters a blank apart. */
export const gapBefore = (unit: string) => (/^[°℃%]/.test(unit) ? '' : ' ')

/** For a sentence: "1021.9 hPa", "21.3°C". */
export const amountText = ({ value, unit }: Amount) => (unit ? value + gapBefore(unit) + unit : value)

/** What is missing is "--", without a unit. */
export const amountOf = (value: number | undefined, decimals: number, unit: string): Amount =>
  value === undefined ? { value: dash } : { value: value.toFixed(decimals), unit }

interface Unit {
  label: string
  factor: number
  decimals: number
  /** This unit's figure where that of the kept values is 0: 32 °F for 0 °C. */
  zero?: number
}

/** Values of one kind are kept in one unit and written in the user's, everywhere with the same decimals. */
class Quantity<U extends string> {
  constructor(private readonly units: Record<U, Unit>) {}

  label(unit: U): string {
    return this.units[unit].label
  }

  in(unit: U, value: number): number {
    const { factor, zero = 0 } = this.units[unit]
    return value * factor + zero
  }

  /** "19.4"; "0.0" and never "-0.0". */
  figure(value: number | undefined, unit: U): string {
    if (value === undefined) return dash
    return this.rounded(this.in(unit, value), unit)
  }

  /** A value that is in the user's unit already, such as a mark on an axis. */
  rounded(value: number, unit: U): string {
    return value.toFixed(this.units[unit].decimals).replace(/^-(?=[0.]+$)/, '')
  }

  amount(value: number | undefined, unit: U): Amount {
    return value === undefined ? { value: dash } : { value: this.figure(value, unit), unit: this.label(unit) }
  }

  /** "19.4 kn" */
  text(value: number | undefined, unit: U): string {
    return amountText(this.amount(value, unit))
  }

  /** "+0.23 m": a rise carries its sign, too. */
  change(value: number | undefined, unit: U): string {
    const written = this.text(value, unit)
    return value === undefined || written.startsWith('-') ? written : `+${written}`
  }
}

/** °C */
export const temperatures = new Quantity({
  celsius: { label: '°C', factor: 1, decimals: 1 },
  fahrenheit: { label: '°F', factor: 1.8, zero: 32, decimals: 1 },
})

const pressureUnits = {
  hpa: { label: 'hPa', factor: 0.01, decimals: 1 },
  kpa: { label: 'kPa', factor: 0.001, decimals: 2 },
  mbar: { label: 'mbar', factor: 0.01, decimals: 1 },
  bar: { label: 'bar', factor: 0.00001, decimals: 3 },
  mmhg: { label: 'mmHg', factor: 0.00750061683, decimals: 1 },
}

/** Pascals */
export const pressures = new Quantity(pressureUnits)

/** Pascals. In bar, an hour's change shows only in the fourth decimal. */
export const pressureChanges = new Quantity({
  ...pressureUnits,
  bar: { ...pressureUnits.bar, decimals: 4 },
})

/** m/s */
export const windSpeeds = new Quantity({
  knot: { label: 'kn', factor: 1.9438444924406, decimals: 1 },
  ms: { label: 'm/s', factor: 1, decimals: 1 },
  kmh: { label: 'km/h', factor: 3.6, decimals: 1 },
  mph: { label: 'mph', factor: 2.2369362920544, decimals: 1 },
})

/** m/s, of the water */
export const currentSpeeds = new Quantity({
  cms: { label: 'cm/s', factor: 100, decimals: 1 },
  ms: { label: 'm/s', factor: 1, decimals: 2 },
  knot: { label: 'kn', factor: 1.9438444924406, decimals: 2 },
})

/** Metres, of tides and waves. */
export const waterHeights = new Quantity({
  meter: { label: 'm', factor: 1, decimals: 2 },
  feet: { label: 'ft', factor: 3.28084, decimals: 2 },
})

/** Metres */
export const distances = new Quantity({
  km: { label: 'km', factor: 0.001, decimals: 1 },
  mi: { label: 'mi', factor: 0.000621371192, decimals: 1 },
  nm: { label: 'nm', factor: 0.000539956803, decimals: 1 },
})

export const fromKilometres = optional(numberIn(km))

/** For answers that say 0 when they do not know how far away something is. */
export const fromKilometresIfKnown = optional(
  map(fromKilometres, metres => (metres > 0 ? metres : undefined)),
)

/** How far away something is: "350 m", "1.2 km", "1234 km". */
export function distanceText(metres: number | undefined, unit: Units['distanceUnit']): string {
  if (metres === undefined) return dash
  if (unit === 'km' && metres < 999.5) return `${Math.round(metres)} m`
  const far = distances.in(unit, metres)
  return far < 100 ? distances.text(metres, unit) : `${far.toFixed(0)} ${distances.label(unit)}`
}

/** For narrow cells: one end may be missing, the unit stands elsewhere. */
export function temperatureRange(
  min: number | undefined,
  max: number | undefined,
  unit: Units['temperatureUnit'],
) {
  if (min === undefined && max === undefined) return dash
  return `${temperatures.figure(min, unit)}~${temperatures.figure(max, unit)}`
}

export function temperatureRangeWithUnit(
  range: { min?: number; max?: number },
  unit: Units['temperatureUnit'],
) {
  if (range.min === undefined || range.max === undefined) return dash
  return temperatureRange(range.min, range.max, unit) + temperatures.label(unit)
}

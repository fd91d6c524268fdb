/*
 * Turns the metres, cm/s, pascals and degrees Celsius of the tide data into text in the user's
 * units. Each quantity has a table with a factor from its base unit, and the number is rounded
 * only after it has been multiplied. Missing values become a dash without a unit, while changes
 * get a sign through `signed`, which works on the rounded figure.
 */
import { dash } from '../../common/format'
import { formatTemperature, pressureUnitLabel, temperatureUnitLabel } from '../../common/units'
import type { UserSettings } from '../../store/userSettings'

const feetPerMetre = 3.28084

/**
 * Factors from metres: 1.5 m gives "1.50" or, in feet, "4.92".
 */
const lengthUnits = {
  meter: { factor: 1, label: 'm' },
  feet: { factor: feetPerMetre, label: 'ft' },
} as const

/** "1.50" and "m": the two are shown in different sizes. */
export function tideHeightParts(metres: number | undefined, unit: UserSettings['lengthUnit']) {
  const { factor, label } = lengthUnits[unit]
  // The label comes back even when the figure is a dash, so whoever shows the parts decides
  // whether to show it; formatTideHeight leaves it out.
  return { figure: metres === undefined ? dash : (metres * factor).toFixed(2), label }
}

export function formatTideHeight(metres: number | undefined, unit: UserSettings['lengthUnit']): string {
  const { figure, label } = tideHeightParts(metres, unit)
  return metres === undefined ? dash : `${figure} ${label}`
}

/** "+0.23m" */
export function formatHeightChange(metres: number, unit: UserSettings['lengthUnit']): string {
  const { figure, label } = tideHeightParts(metres, unit)
  return `${signed(figure)}${label}`
}

/**
 * Factors from cm/s: 150 cm/s reads "150.0", "1.50" or, in knots, "2.92". These keys must match
 * the values of the currentSpeedUnit setting, which picks the row.
 */
const currentUnits = {
  cms: { factor: 1, decimals: 1, label: 'cm/s' },
  ms: { factor: 0.01, decimals: 2, label: 'm/s' },
  knot: { factor: 0.019438444924406, decimals: 2, label: 'kn' },
} as const

/** @param speed cm/s */
export function currentSpeedNumber(speed: number, unit: UserSettings['currentSpeedUnit']): string {
  const { factor, decimals } = currentUnits[unit]
  return (speed * factor).toFixed(decimals)
}

export function formatCurrentSpeed(
  speed: number | undefined,
  unit: UserSettings['currentSpeedUnit'],
): string {
  return speed === undefined ? dash : `${currentSpeedNumber(speed, unit)} ${currentUnits[unit].label}`
}

/** Changes are small, so they take more decimals than the pressure itself. */
const pressureChangeUnits = {
  hpa: { factor: 0.01, decimals: 1 },
  kpa: { factor: 0.001, decimals: 2 },
  mbar: { factor: 0.01, decimals: 1 },
  bar: { factor: 0.00001, decimals: 4 },
  mmhg: { factor: 0.00750062, decimals: 1 },
} as const

export function formatPressureChange(
  pascals: number | undefined,
  unit: UserSettings['pressureUnit'],
): string {
  // Zero is a real change and goes on to be formatted; just a missing value gets the dash.
  if (pascals === undefined) return dash
  const { factor, decimals } = pressureChangeUnits[unit]
  // Rounded first, signed afterwards: 120 Pa becomes "+1.2" in hPa and "+0.12" in kPa.
  return `${signed((pascals * factor).toFixed(decimals))} ${pressureUnitLabel(unit)}`
}

export function formatHourTemperature(celsius: number | undefined, unit: UserSettings['temperatureUnit']) {
  return celsius === undefined ? dash : `${formatTemperature(celsius, unit)} ${temperatureUnitLabel(unit)}`
}

/** A rise carries its sign, too; nothing falls by zero. */
function signed(figure: string): string {
  // toFixed turns -0.004 into "-0.00", which as a number is not below zero; the minus is therefore
  // removed and the result is "+0.00". A figure such as "-0.30" keeps its own sign.
  return Number(figure) < 0 ? figure : `+${figure.replace('-', '')}`
}

/*
 * Turns raw air figures into the short texts that pages show. A missing figure becomes a dash on
 * every path, while zero is written as a number. Percentages and rain also come as an amount with
 * its unit apart, from which the plain text is made.
 */
import { normalizeHeading360 } from '../../base/numbers'
import { windDirectionShortName } from '../../shared/sky/words'
import { dash } from '../format'
import { type Amount, amountOf, amountText } from '../units'

const orDash = (value: number | undefined, write: (value: number) => string) =>
  value === undefined ? dash : write(value)

/** "东南 135°" */
export function formatWindDirection(degrees: number | undefined): string {
  return orDash(degrees, value => {
    const angle = normalizeHeading360(value)
    return `${windDirectionShortName(angle)} ${angle.toFixed(0)}°`
  })
}

export const percentFigure = (fraction: number | undefined) =>
  orDash(fraction, value => String(Math.round(value * 100)))

/**
 * A missing value carries no unit, so that the dash stands alone.
 */
export const percentOf = (fraction: number | undefined): Amount =>
  fraction === undefined ? { value: dash } : { value: percentFigure(fraction), unit: '%' }

export const percentText = (fraction: number | undefined) => amountText(percentOf(fraction))

export const precipitationIntensity = (millimetresPerHour: number | undefined) =>
  amountOf(millimetresPerHour, 1, 'mm/h')

export const precipitationIntensityText = (millimetresPerHour: number | undefined) =>
  amountText(precipitationIntensity(millimetresPerHour))

/**
 * Must stay in rising order: the first bound that isn't below the index wins, so 100 is still 良
 * and 101 is 轻度. Above the last bound aqiLevelText falls back to 严重.
 */
const airQualityLevels: [upTo: number, name: string][] = [
  [50, '优'],
  [100, '良'],
  [150, '轻度'],
  [200, '中度'],
  [300, '重度'],
]

export const aqiLevelText = (index: number | undefined) =>
  orDash(index, value => airQualityLevels.find(([upTo]) => value <= upTo)?.[1] ?? '严重')

/*
 * Describes the rows of the table of coming days, in the user's units. Each row has a label,
 * mostly a unit, and a function that writes the cell of one day, so the table can walk through
 * rows and days without knowing the quantities. The unit stands once in the row's head, and the
 * cells hold bare figures.
 */
import { dash } from '../../common/format'
import { aqiLevelText, formatWindDirection, humidityPercentNumber } from '../../common/sky/figures'
import { pressures, temperatureRange, temperatures, type Units, windSpeeds } from '../../common/units'
import type { DailyWeather } from './dailyWeather'

interface FutureTableRow {
  label: string
  unit?: string
  cell: (day: DailyWeather) => string
}

/**
 * A gust of 0 counts as told; a missing or negative one does not.
 */
const hasGust = ({ gust }: DailyWeather) => gust !== undefined && gust >= 0

/** The quantities below the sky pictures. The gusts are left out when no day has any. */
export function futureTableRows(days: DailyWeather[], units: Units): FutureTableRow[] {
  const temperature = temperatures.label(units.temperatureUnit)
  const wind = windSpeeds.label(units.windSpeedUnit)
  const range = (min?: number, max?: number) => temperatureRange(min, max, units.temperatureUnit)
  const speed = (value?: number) => windSpeeds.figure(value, units.windSpeedUnit)
  const gusts = {
    label: '阵风',
    unit: wind,
    // The same test as for the whole row, so a negative gust appears as a dash beside days that
    // have one.
    cell: (day: DailyWeather) => (hasGust(day) ? speed(day.gust) : dash),
  }
  // The order here is that of the rows. The gusts come in as a spread of one row or none, which
  // leaves no gap between wind direction and AQI.
  return [
    { label: '气温', unit: temperature, cell: day => range(day.temperatureMin, day.temperatureMax) },
    { label: '体感', unit: temperature, cell: day => range(day.apparentMin, day.apparentMax) },
    {
      label: '气压',
      unit: pressures.label(units.pressureUnit),
      cell: day => pressures.figure(day.pressure, units.pressureUnit),
    },
    { label: '降水', unit: '%', cell: day => String(day.precipitationProbability ?? dash) },
    { label: '湿度', unit: '%', cell: day => humidityPercentNumber(day.humidity) },
    { label: '风速', unit: wind, cell: day => speed(day.windSpeed) },
    { label: '风向', cell: day => formatWindDirection(day.windDirection) },
    ...(days.some(hasGust) ? [gusts] : []),
    { label: 'AQI', unit: '等级', cell: day => aqiLevelText(day.aqi) },
  ]
}

import { dash } from '../../common/format'
import {
  aqiLevelText,
  formatWindDirection,
  humidityPercentNumber,
  pressureNumber,
  pressureUnitLabel,
  temperatureRange,
  temperatureUnitLabel,
  type WeatherUnits,
  windSpeedText,
  windUnitLabel,
} from '../../common/units'
import type { DailyWeather } from './dailyWeather'

interface FutureTableRow {
  label: string
  unit?: string
  cell: (day: DailyWeather) => string
}

const hasGust = ({ gust }: DailyWeather) => gust !== undefined && gust >= 0

/** The quantities below the sky pictures. The gusts are left out when no day has any. */
export function futureTableRows(days: DailyWeather[], units: WeatherUnits): FutureTableRow[] {
  const temperature = temperatureUnitLabel(units.temperatureUnit)
  const wind = windUnitLabel(units.windSpeedUnit)
  const range = (min?: number, max?: number) => temperatureRange(min, max, units.temperatureUnit)
  const speed = (value?: number) => windSpeedText(value, units.windSpeedUnit)
  const gusts = {
    label: '阵风',
    unit: wind,
    cell: (day: DailyWeather) => (hasGust(day) ? speed(day.gust) : dash),
  }
  return [
    { label: '气温', unit: temperature, cell: day => range(day.temperatureMin, day.temperatureMax) },
    { label: '体感', unit: temperature, cell: day => range(day.apparentMin, day.apparentMax) },
    {
      label: '气压',
      unit: pressureUnitLabel(units.pressureUnit),
      cell: day => pressureNumber(day.pressure, units.pressureUnit),
    },
    { label: '降水', unit: '%', cell: day => String(day.precipitationProbability ?? dash) },
    { label: '湿度', unit: '%', cell: day => humidityPercentNumber(day.humidity) },
    { label: '风速', unit: wind, cell: day => speed(day.windSpeed) },
    { label: '风向', cell: day => formatWindDirection(day.windDirection) },
    ...(days.some(hasGust) ? [gusts] : []),
    { label: 'AQI', unit: '等级', cell: day => aqiLevelText(day.aqi) },
  ]
}

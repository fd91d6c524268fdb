import type { ChartTip } from '../../common/charts/chartTip'
import { clockText } from '../../common/days'
import { dash } from '../../common/format'
import { humidityPercentNumber } from '../../common/sky/figures'
import { distances, pressures, temperatures, type Units, windSpeeds } from '../../common/units'
import type { HourlyWeather } from './hourlyWeather'

export const weatherChartTabs = {
  temp: '温度·体感',
  precipCloud: '降水·云量',
  wind: '风况',
  atmosphere: '能见·气压',
}
export type WeatherChartKind = keyof typeof weatherChartTabs

export interface HourSeries {
  name: string
  /** Red, green, blue. */
  colour: string
  shape: 'area' | 'dashed' | 'bar'
  /** In the user's unit, "--" when missing. */
  text: (hour: HourlyWeather) => string
  unit: string
  axis?: 'left' | 'right'
}

/** What a chart shows: its main line or bars, and a dashed line. */
export function seriesOf(kind: WeatherChartKind, units: Units): [HourSeries, HourSeries] {
  switch (kind) {
    case 'temp': {
      const unit = temperatures.label(units.temperatureUnit)
      const write = (celsius?: number) => temperatures.figure(celsius, units.temperatureUnit)
      const felt = (hour: HourlyWeather) => write(hour.apparentTemperature ?? hour.temperature)
      return [
        { name: '温度', colour: '214,90,58', shape: 'area', text: hour => write(hour.temperature), unit },
        { name: '体感', colour: '224,138,0', shape: 'dashed', text: felt, unit },
      ]
    }
    case 'precipCloud': {
      const rain = ({ precipitation = 0 }: HourlyWeather) => precipitation.toFixed(2)
      const cloud = ({ cloudRate }: HourlyWeather) => humidityPercentNumber(cloudRate)
      return [
        { name: '降水', colour: '47,155,255', shape: 'bar', text: rain, unit: 'mm/h' },
        { name: '云量', colour: '90,107,125', shape: 'dashed', text: cloud, unit: '%', axis: 'right' },
      ]
    }
    case 'wind': {
      const unit = windSpeeds.label(units.windSpeedUnit)
      const write = (speed?: number) => windSpeeds.figure(speed, units.windSpeedUnit)
      return [
        { name: '风速', colour: '29,111,214', shape: 'area', text: hour => write(hour.windSpeed), unit },
        { name: '阵风', colour: '194,106,45', shape: 'dashed', text: hour => write(hour.gust), unit },
      ]
    }
    case 'atmosphere': {
      const sight = ({ visibility }: HourlyWeather) => distances.figure(visibility, units.distanceUnit)
      const pressure = (hour: HourlyWeather) => pressures.figure(hour.pressure, units.pressureUnit)
      const [distance, pressureUnit] = [
        distances.label(units.distanceUnit),
        pressures.label(units.pressureUnit),
      ]
      return [
        { name: '能见度', colour: '44,139,117', shape: 'area', text: sight, unit: distance },
        {
          name: '气压',
          colour: '53,92,138',
          shape: 'dashed',
          text: pressure,
          unit: pressureUnit,
          axis: 'right',
        },
      ]
    }
  }
}

/** The bubble's texts: the hour, and what each line has there. */
export function weatherChartTip(kind: WeatherChartKind, hours: HourlyWeather[], units: Units) {
  return (index: number): ChartTip => {
    const hour = hours[index]
    const rows = seriesOf(kind, units).flatMap(({ name, text, unit, colour }) => {
      const value = hour ? text(hour) : dash
      const gap = unit === '%' || unit.startsWith('°') ? '' : ' '
      return value === dash ? [] : [{ colour: `rgb(${colour})`, label: name, value: value + gap + unit }]
    })
    return { heading: clockText(hour?.time), rows }
  }
}

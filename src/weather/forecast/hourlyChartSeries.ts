/*
 * Defines which two quantities each hourly chart shows, with their names, colours, shapes, units
 * and axis needs. Each series writes its value of an hour as text in the user's unit. The tip
 * shows this text, and the drawings parse it back to a number, so figure and curve agree to the
 * last digit. A dash stands for a missing value in both.
 */
import type { ScaleOptions } from '../../common/charts/curvePlot'
import { clockText } from '../../common/days'
import { dash } from '../../common/format'
import { percentFigure } from '../../common/sky/airTexts'
import { distances, pressures, temperatures, type Units, windSpeeds } from '../../common/units'
import type { HourlyWeather } from './hourlyWeather'

export const weatherChartTabs = {
  temp: '温度·体感',
  precipCloud: '降水·云量',
  wind: '风况',
  atmosphere: '能见·气压',
}
/**
 * Derived from the tabs, so a new tab also widens this type and calls for its own case in
 * seriesOf.
 */
export type WeatherChartKind = keyof typeof weatherChartTabs

export interface HourSeries {
  name: string
  colour: string
  /** One of them is the curve, over which the finger moves. */
  shape: 'curve' | 'dashes' | 'bars'
  /** In the user's unit, "--" when missing. */
  text: (hour: HourlyWeather) => string
  unit: string
  /** Where it needs more than its values tell. */
  axis?: Pick<ScaleOptions, 'limits' | 'holds'>
}

/**
 * Keeps an axis from going below zero and leaves its top open.
 */
const fromZero: HourSeries['axis'] = { limits: [0, Number.POSITIVE_INFINITY] }
/**
 * Bounded and held at both ends, so the axis runs from 0 to 100 whatever the values are.
 */
const percent: HourSeries['axis'] = { limits: [0, 100], holds: [0, 100] }
/** The axis reaches at least 1.5 mm/h, so that drizzle looks like little and a dry day has an axis, too. */
const rainfall: HourSeries['axis'] = { ...fromZero, holds: [0, 1.5] }

/** What a chart shows: two quantities, on one axis when they have the same unit. */
export function seriesOf(kind: WeatherChartKind, units: Units): [HourSeries, HourSeries] {
  // There is no default: with strict null checks the compiler reports a kind that has no case.
  switch (kind) {
    case 'temp': {
      const unit = temperatures.label(units.temperatureUnit)
      const write = (celsius?: number) => temperatures.figure(celsius, units.temperatureUnit)
      // Hours without a felt temperature repeat the measured one, so the dashes run on along the
      // curve instead of breaking off.
      const felt = (hour: HourlyWeather) => write(hour.apparentTemperature ?? hour.temperature)
      return [
        { name: '温度', colour: '#d65a3a', shape: 'curve', text: hour => write(hour.temperature), unit },
        { name: '体感', colour: '#e08a00', shape: 'dashes', text: felt, unit },
      ]
    }
    case 'precipCloud': {
      // The default applies to undefined alone and makes a missing amount 0.00. This series
      // therefore never writes a dash and always has a row in the tip.
      const rain = ({ precipitation = 0 }: HourlyWeather) => precipitation.toFixed(2)
      const cloud = (hour: HourlyWeather) => percentFigure(hour.cloud)
      return [
        { name: '降水', colour: '#2f9bff', shape: 'bars', text: rain, unit: 'mm/h', axis: rainfall },
        { name: '云量', colour: '#5a6b7d', shape: 'curve', text: cloud, unit: '%', axis: percent },
      ]
    }
    case 'wind': {
      // Both winds share one unit and the same lower limit, which lets them be drawn on one axis.
      const unit = windSpeeds.label(units.windSpeedUnit)
      const write = (speed?: number) => windSpeeds.figure(speed, units.windSpeedUnit)
      return [
        {
          name: '风速',
          colour: '#1d6fd6',
          shape: 'curve',
          text: hour => write(hour.windSpeed),
          unit,
          axis: fromZero,
        },
        {
          name: '阵风',
          colour: '#c26a2d',
          shape: 'dashes',
          text: hour => write(hour.gust),
          unit,
          axis: fromZero,
        },
      ]
    }
    case 'atmosphere': {
      const sight = ({ visibility }: HourlyWeather) => distances.figure(visibility, units.distanceUnit)
      const pressure = (hour: HourlyWeather) => pressures.figure(hour.pressure, units.pressureUnit)
      const [distance, pressureUnit] = [
        distances.label(units.distanceUnit),
        pressures.label(units.pressureUnit),
      ]
      // Pressure has no axis entry, so its axis follows the values. Starting at zero would flatten
      // its small changes, such as 1013 to 1018 hPa, to a straight line.
      return [
        { name: '能见度', colour: '#2c8b75', shape: 'curve', text: sight, unit: distance, axis: fromZero },
        {
          name: '气压',
          colour: '#355c8a',
          shape: 'dashes',
          text: pressure,
          unit: pressureUnit,
        },
      ]
    }
  }
}

/** What the chart says of an hour. */
export function weatherChartTip(kind: WeatherChartKind, hours: HourlyWeather[], units: Units) {
  // Takes the index of an hour, so chart, hours and units are fixed once while the finger moves.
  return (index: number) => {
    const hour = hours[index]
    const rows = seriesOf(kind, units).flatMap(({ name, text, unit, colour }) => {
      // An index outside the list yields a dash for both series, and so a tip without rows.
      const value = hour ? text(hour) : dash
      return value === dash ? [] : [{ colour, label: name, value, unit }]
    })
    return { heading: clockText(hour?.time), rows }
  }
}

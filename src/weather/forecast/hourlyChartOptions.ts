import type { EChartsCoreOption } from 'echarts/core'
import type { ChartPoint, ChartTip } from '../../common/charts/chartTip'
import { clockText } from '../../common/days'
import { dash } from '../../common/format'
import {
  distanceUnitLabel,
  humidityPercentNumber,
  pressureNumber,
  pressureUnitLabel,
  temperatureOrDash,
  temperatureUnitLabel,
  visibilityText,
  type WeatherUnits,
  windSpeedText,
  windUnitLabel,
} from '../units'
import type { HourlyWeather } from './hourlyWeather'

export const weatherChartTabs = {
  temp: '温度·体感',
  precipCloud: '降水·云量',
  wind: '风况',
  atmosphere: '能见·气压',
}
export type WeatherChartKind = keyof typeof weatherChartTabs

interface HourSeries {
  name: string
  /** Red, green, blue. */
  colour: string
  shape: 'area' | 'dashed' | 'bar'
  /** In the user's unit, "--" when missing. */
  text: (hour: HourlyWeather) => string
  unit: string
  axis?: 'left' | 'right'
}

function seriesOf(kind: WeatherChartKind, units: WeatherUnits): [HourSeries, HourSeries] {
  switch (kind) {
    case 'temp': {
      const unit = temperatureUnitLabel(units.temperatureUnit)
      const write = (celsius?: number) => temperatureOrDash(celsius, units.temperatureUnit)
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
      const unit = windUnitLabel(units.windSpeedUnit)
      const write = (speed?: number) => windSpeedText(speed, units.windSpeedUnit)
      return [
        { name: '风速', colour: '29,111,214', shape: 'area', text: hour => write(hour.windSpeed), unit },
        { name: '阵风', colour: '194,106,45', shape: 'dashed', text: hour => write(hour.gust), unit },
      ]
    }
    case 'atmosphere': {
      const sight = ({ visibility }: HourlyWeather) => visibilityText(visibility, units.distanceUnit)
      const pressure = (hour: HourlyWeather) => pressureNumber(hour.pressure, units.pressureUnit)
      const [distance, pressureUnit] = [
        distanceUnitLabel(units.distanceUnit),
        pressureUnitLabel(units.pressureUnit),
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

const labelColour = 'rgb(108,120,136)'

function gradient(top: string, foot: string) {
  const colorStops = [
    { offset: 0, color: top },
    { offset: 1, color: foot },
  ]
  return { type: 'linear', x: 0, y: 0, x2: 0, y2: 1, colorStops }
}

function drawnSeries({ name, colour, shape, text, axis }: HourSeries, hours: HourlyWeather[]) {
  const value = (hour: HourlyWeather) => (text(hour) === dash ? null : Number(text(hour)))
  const common = {
    name,
    yAxisIndex: axis === 'right' ? 1 : 0,
    data: hours.map(hour => [hour.time.getTime(), value(hour)]),
  }
  if (shape === 'bar') {
    const color = gradient(`rgba(${colour},0.95)`, 'rgba(140,203,255,0.25)')
    return {
      ...common,
      type: 'bar',
      barMaxWidth: 6,
      color: `rgb(${colour})`,
      itemStyle: { borderRadius: [2, 2, 0, 0], color },
    }
  }
  const color = `rgb(${colour})`
  const line = { ...common, type: 'line', smooth: true, showSymbol: false, itemStyle: { color } }
  return shape === 'dashed'
    ? { ...line, lineStyle: { color, width: 1.5, type: 'dashed' } }
    : {
        ...line,
        lineStyle: { color, width: 2 },
        areaStyle: { color: gradient(`rgba(${colour},0.22)`, `rgba(${colour},0)`) },
      }
}

function valueAxis({ unit, shape, axis = 'left' }: HourSeries, fontSize: number) {
  const label = { color: labelColour, fontSize }
  return {
    type: 'value',
    name: unit,
    nameGap: fontSize,
    position: axis,
    // Lines show their changes, bars their height above nothing.
    scale: shape !== 'bar',
    nameTextStyle: label,
    axisLabel: label,
    axisLine: { show: false },
    axisTick: { show: false },
    splitLine: { show: axis === 'left', lineStyle: { color: 'rgba(221,230,241,0.8)', type: 'dashed' } },
  }
}

/** @param fontSize of legend and axes, in screen pixels */
export function weatherChartOption(
  kind: WeatherChartKind,
  hours: HourlyWeather[],
  units: WeatherUnits,
  fontSize = 9,
): EChartsCoreOption {
  const series = seriesOf(kind, units)
  const label = { color: labelColour, fontSize }
  return {
    animation: false,
    backgroundColor: 'transparent',
    legend: { bottom: 2, textStyle: label, itemWidth: 10, itemHeight: 6, icon: 'roundRect' },
    grid: { left: 0, right: 0, top: 8, bottom: 28, outerBoundsMode: 'same', outerBoundsContain: 'all' },
    xAxis: {
      type: 'time',
      axisLabel: { ...label, formatter: '{HH}:{mm}' },
      axisLine: { lineStyle: { color: 'rgba(203,214,226,0.85)' } },
      axisTick: { show: false },
      splitLine: { show: false },
    },
    yAxis: series
      .filter((each, i) => i === 0 || each.axis === 'right')
      .map(each => valueAxis(each, fontSize)),
    series: series.map(each => drawnSeries(each, hours)),
  }
}

/** The bubble's texts: the hour, and what each line has there. */
export function weatherChartTip(kind: WeatherChartKind, hours: HourlyWeather[], units: WeatherUnits) {
  return (points: ChartPoint[]): ChartTip => {
    const hour = hours.find(({ time }) => time.getTime() === points[0]?.x)
    const rows = seriesOf(kind, units).flatMap(({ name, text, unit, colour }) => {
      const value = hour ? text(hour) : dash
      const gap = unit === '%' || unit.startsWith('°') ? '' : ' '
      return value === dash ? [] : [{ colour: `rgb(${colour})`, label: name, value: value + gap + unit }]
    })
    return { heading: clockText(hour?.time), rows }
  }
}

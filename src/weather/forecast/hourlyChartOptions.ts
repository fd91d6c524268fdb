/*
 * Builds the ECharts option for one kind of hourly chart. The series come from seriesOf; valueAxis
 * describes a value axis, and drawnSeries turns the hours into points of time and value. The
 * values are read back from the texts written for the user, so the drawing follows the chosen
 * units and their rounding.
 */
import type { EChartsCoreOption } from 'echarts/core'
import { axisTime } from '../../common/charts/axisTime'
import { chartLabelColour } from '../../common/charts/chartText'
import { gradient } from '../../common/charts/gradient'
import { dash } from '../../common/format'
import type { Units } from '../../common/units'
import { type HourSeries, seriesOf, type WeatherChartKind } from './hourlyChartSeries'
import type { HourlyWeather } from './hourlyWeather'

function drawnSeries({ name, colour, shape, text, axis }: HourSeries, hours: HourlyWeather[]) {
  // A missing value becomes null, which ECharts leaves as a gap in a line; Number would turn the
  // dash into NaN. Any other text has to be a plain number, without a unit or thousands
  // separators.
  const value = (hour: HourlyWeather) => (text(hour) === dash ? null : Number(text(hour)))
  // Points are pairs of time and value, as the time axis needs them, so hours missing from the
  // list keep their width on the chart.
  const common = {
    name,
    yAxisIndex: axis === 'right' ? 1 : 0,
    data: hours.map(hour => [axisTime(hour.time), value(hour)]),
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
  // What both kinds of line have in common; they differ in stroke and in the filled area below.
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
  // One style for the axis name and its figures, so both follow the given font size.
  const label = { color: chartLabelColour, fontSize }
  return {
    type: 'value',
    name: unit,
    nameGap: fontSize,
    position: axis,
    // Lines show their changes, bars their height above nothing.
    scale: shape !== 'bar',
    ...(unit === '%' && { min: 0, max: 100 }),
    nameTextStyle: label,
    // The library would write 1,018.5.
    axisLabel: { ...label, formatter: String },
    axisLine: { show: false },
    axisTick: { show: false },
    splitLine: { show: axis === 'left', lineStyle: { color: 'rgba(221,230,241,0.8)', type: 'dashed' } },
  }
}

/** @param fontSize of legend and axes, in screen pixels */
export function weatherChartOption(
  kind: WeatherChartKind,
  hours: HourlyWeather[],
  units: Units,
  fontSize = 9,
): EChartsCoreOption {
  // Taken once for both axes and drawings, so that they agree in units and order.
  const series = seriesOf(kind, units)
  const label = { color: chartLabelColour, fontSize }
  // The grid ends 28 pixels above the bottom, which leaves room for the legend that stands there.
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

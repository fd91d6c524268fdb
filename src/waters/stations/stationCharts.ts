import type { EChartsCoreOption } from 'echarts/core'
import { axisTime } from '../../common/charts/axisTime'
import { chartLabelColour } from '../../common/charts/chartText'
import type { ChartTip } from '../../common/charts/chartTip'
import { gradient } from '../../common/charts/gradient'
import { formatDay } from '../../common/days'
import { dash, writeDate } from '../../common/format'
import type { Reading } from './indicatorStatistics'

const lineColour = '#3b82f6'

interface UnitScale {
  divisor: number
  /** Says that the axis counts thousands or more; empty when it counts ones. */
  label: string
}

/** Large values would not fit beside the curve. */
export function chartUnitScale(readings: Reading[]): UnitScale {
  const largest = Math.max(...readings.map(({ value = 0 }) => value))
  if (largest >= 100_000) return { divisor: 100_000, label: '单位：十万' }
  if (largest >= 10_000) return { divisor: 10_000, label: '单位：万' }
  if (largest >= 1000) return { divisor: 1000, label: '单位：千' }
  return { divisor: 1, label: '' }
}

/** Small values need more decimals. */
export function axisLabelText(value: number): string {
  const size = Math.abs(value)
  if (size === 0) return '0'
  return value.toFixed(size >= 10 ? 1 : size >= 1 ? 2 : size >= 0.01 ? 3 : 4)
}

interface Curve {
  readings: Reading[]
  divisor?: number
  /** For the times below the curve. */
  datePattern: string
  valueText: (value: number) => string
  /** What the axis spans at least, so that a calm river doesn't look like a flood. */
  leastSpan?: number
  /** Room for texts in the corners above, in screen pixels. */
  top?: number
}

interface Extent {
  min: number
  max: number
}

/** One end of an axis that would span too little, a tenth beyond the curve at most; null leaves it to the library. */
const axisEnd = ({ min, max }: Extent, leastSpan: number, side: 1 | -1) =>
  max - min < leastSpan ? (side * Math.ceil((side * (min + max) + leastSpan) * 5)) / 10 : null

/** @param fontSize of the axes, in screen pixels */
export function stationChartOption(curve: Curve, fontSize: number): EChartsCoreOption {
  const { readings, divisor = 1, datePattern, valueText, leastSpan = 0, top = 8 } = curve
  const label = { color: chartLabelColour, fontSize }
  return {
    animation: false,
    grid: {
      left: 0,
      right: 10,
      top,
      bottom: 0,
      outerBoundsMode: 'same',
      outerBoundsContain: 'all',
    },
    xAxis: {
      type: 'time',
      axisLabel: {
        ...label,
        rotate: 40,
        hideOverlap: true,
        formatter: (time: number) => writeDate(new Date(time), datePattern),
      },
      axisLine: { lineStyle: { color: 'rgba(203,214,226,0.85)' } },
      axisTick: { show: false },
    },
    yAxis: {
      type: 'value',
      scale: true,
      min: (extent: Extent) => axisEnd(extent, leastSpan, -1),
      max: (extent: Extent) => axisEnd(extent, leastSpan, 1),
      axisLabel: { ...label, formatter: valueText },
      splitLine: { lineStyle: { color: 'rgba(221,230,241,0.8)', type: 'dashed' } },
    },
    series: [
      {
        type: 'line',
        smooth: true,
        showSymbol: false,
        // A missing value leaves a gap.
        data: readings.map(({ time, value }) => [
          axisTime(time),
          value === undefined ? null : value / divisor,
        ]),
        itemStyle: { color: lineColour },
        lineStyle: { color: lineColour, width: 2 },
        areaStyle: { color: gradient('rgba(59,130,246,0.3)', 'rgba(59,130,246,0.05)') },
      },
    ],
  }
}

export const stationChartTip =
  (readings: Reading[], label: string, valueText: (value: number) => string) =>
  (index: number): ChartTip => {
    const { time, value } = readings[index] ?? {}
    return {
      heading: `日期: ${time ? formatDay(time, 'MM月dd日 HH:mm') : dash}`,
      rows: [{ colour: lineColour, label, value: value === undefined ? dash : valueText(value) }],
    }
  }

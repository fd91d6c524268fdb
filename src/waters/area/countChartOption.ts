/*
 * Turns catch counts into a chart option for ECharts and into the tip for one of its points. The
 * two are made apart and share nothing but the points, so both must be given the same list in the
 * same order.
 */
import type { EChartsCoreOption } from 'echarts/core'
import type { ChartTip } from '../../common/charts/chartTip'
import { gradient } from '../../common/charts/gradient'

/** How many fish were caught, day by day or month by month. */
export interface CountPoint {
  label: string
  count: number
}

const blue = '#2d75e3'
const line = {
  type: 'line',
  smooth: true,
  smoothMonotone: 'x',
  showSymbol: false,
  itemStyle: { color: blue },
  lineStyle: { width: 2, color: blue },
  areaStyle: { color: gradient('rgba(45,117,227,0.3)', 'rgba(45,117,227,0.05)') },
}
const bars = {
  type: 'bar',
  barWidth: '50%',
  itemStyle: { color: gradient(blue, '#60a5fa'), borderRadius: [4, 4, 0, 0] },
}

/** A line, or bars where it would have few points; @param fontSize in screen pixels */
export function countChartOption(points: readonly CountPoint[], fontSize: number): EChartsCoreOption {
  const label = { color: '#56606a', fontSize }
  // Seven points still give bars, eight give a line. Bars have their number on top, so the grid
  // leaves two font sizes above them, 24 pixels at a font size of 12, and boundaryGap gives the
  // first and last bar room at the ends of the axis.
  const few = points.length < 8
  return {
    animation: false,
    grid: {
      left: 5,
      right: 5,
      top: few ? fontSize * 2 : 8,
      bottom: 0,
      outerBoundsMode: 'same',
      outerBoundsContain: 'all',
    },
    xAxis: {
      type: 'category',
      data: points.map(point => point.label),
      boundaryGap: few,
      axisLabel: { ...label, hideOverlap: true },
      axisLine: { lineStyle: { color: '#eee' } },
      axisTick: { show: false },
    },
    yAxis: {
      type: 'value',
      minInterval: 1,
      axisLabel: label,
      splitLine: { lineStyle: { type: 'dashed', color: '#eee' } },
    },
    series: [
      {
        ...(few ? { ...bars, label: { ...label, show: true, position: 'top' } } : line),
        data: points.map(({ count }) => count),
      },
    ],
  }
}

export const countTip =
  (points: readonly CountPoint[]) =>
  (index: number): ChartTip => {
    // The index has to be one of a point in the list: taking fields from undefined would throw.
    const { label, count } = points[index]!
    return { heading: label, rows: [{ colour: blue, label: '渔获', value: `${count}尾` }] }
  }

/*
 * Draws a station's readings over time, once for water quality indicators and once for water
 * levels. Both charts build an option for the drawing and a tip for the touched point from the
 * same readings, and hand them to ChartView. They are memoised, so a redraw with the same readings
 * and text size reuses them. Without a single known value a short notice takes the chart's place.
 */
import { observer } from 'mobx-react-lite'
import { useMemo } from 'react'
import { ChartView } from '../../common/charts/ChartView'
import { chartTextSize } from '../../common/charts/chartText'
import type { Reading } from './indicatorStatistics'
import styles from './StationChart.module.css'
import { axisLabelText, chartUnitScale, stationChartOption, stationChartTip } from './stationCharts'
import { type IndicatorKey, indicators } from './waterQuality'

interface Props {
  readings: Reading[]
  /** A year's curve names months below, not days. */
  yearly: boolean
}

/** One indicator of the water over time. */
export const IndicatorHistoryChart = observer(
  ({ readings, yearly, indicator }: Props & { indicator: IndicatorKey }) => {
    const { label, unit } = indicators[indicator]
    const fontSize = chartTextSize(12)
    // The divisor shortens the numbers on the axis, and its label is shown beside the chart. The
    // tip is not given the divisor and writes the reading itself with two decimals.
    const scale = useMemo(() => chartUnitScale(readings), [readings])
    const option = useMemo(() => {
      const datePattern = yearly ? 'yyyy/M' : 'M/dd'
      const { divisor } = scale
      const top = 2.4 * fontSize
      return stationChartOption({ readings, divisor, datePattern, valueText: axisLabelText, top }, fontSize)
    }, [readings, scale, yearly, fontSize])
    const tip = useMemo(
      () => stationChartTip(readings, label, value => `${value.toFixed(2)}${unit}`),
      [readings, label, unit],
    )
    // Stands below the hooks because React needs them called in the same order at every render,
    // with or without values.
    if (!hasValues(readings)) return <NoHistory />
    return (
      <div className={styles.box}>
        <ChartView option={option} tip={tip} />
        <span className={styles.scale}>{scale.label}</span>
        <span className={styles.unit}>{unit}</span>
      </div>
    )
  },
)

/** How high a river or a reservoir stood. */
export const WaterLevelChart = observer(({ readings, yearly }: Props) => {
  const fontSize = chartTextSize(12)
  const option = useMemo(() => {
    const datePattern = yearly ? 'yyyy/M' : 'MM/dd'
    // Turning the fixed text back into a number drops trailing zeros: 12.50 becomes 12.5 m and
    // 3.00 becomes 3 m.
    const valueText = (metres: number) => `${Number(metres.toFixed(2))} m`
    return stationChartOption({ readings, datePattern, valueText, leastSpan: 0.5 }, fontSize)
  }, [readings, yearly, fontSize])
  const tip = useMemo(() => stationChartTip(readings, '水位', value => `${value}米`), [readings])
  if (!hasValues(readings)) return <NoHistory />
  return (
    <div className={styles.box}>
      <ChartView option={option} tip={tip} />
    </div>
  )
})

/**
 * A reading of 0 counts as a value; an empty list has none.
 */
const hasValues = (readings: Reading[]) => readings.some(({ value }) => value !== undefined)

const NoHistory = () => <p className={`${styles.box} ${styles.none}`}>暂无历史数据</p>

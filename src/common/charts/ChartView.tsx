import type { ECharts, EChartsCoreOption } from 'echarts/core'
import { observer } from 'mobx-react-lite'
import { type RefObject, useEffect, useRef, useState } from 'react'
import { logWarning } from '../../platform/log'
import { whenInSight } from '../loading/LongList'
import { FailedView, LoadingView } from '../loading/waitingViews'
import { whenIdle } from '../whenIdle'
import styles from './ChartView.module.css'
import { chartTextSize } from './chartText'
import { type ChartTip, tooltipOption } from './chartTip'

interface Props {
  /** An ECharts option, with times by `axisTime`; the chart is drawn anew whenever another object comes. */
  option: EChartsCoreOption
  /** What the bubble says of the points in that place of the series; without it there is none. */
  tip?: (index: number) => ChartTip
}

/** One chart that fills its parent. The library comes with the first chart. */
export const ChartView = observer(({ option, tip }: Props) => {
  const tipSize = chartTextSize(12)
  const { box, chart, failed, retry } = useChart()

  useEffect(() => {
    if (!chart) return
    const whole = { useUTC: true, ...option, ...(tip && { tooltip: tooltipOption(tip, tipSize) }) }
    // With `lazyUpdate` it is drawn in the next frame, so that this one isn't held up.
    chart.setOption(whole, { notMerge: true, lazyUpdate: true })
  }, [chart, option, tip, tipSize])

  return (
    <div className={styles.view}>
      <div ref={box} className={styles.chart} />
      {!chart && (
        <div className={styles.veil}>
          {failed ? <FailedView message="图表加载失败" retry={retry} /> : <LoadingView text="" />}
        </div>
      )}
    </div>
  )
})

function useChart() {
  const box = useRef<HTMLDivElement>(null)
  const isDue = useSoonSeen(box)
  const [chart, setChart] = useState<ECharts>()
  const [failed, setFailed] = useState(false)
  const [attempt, setAttempt] = useState(1)

  // biome-ignore lint/correctness/useExhaustiveDependencies: another attempt loads again
  useEffect(() => {
    if (!isDue) return
    let closed = false
    let made: ECharts | undefined
    const size = new ResizeObserver(() => made?.resize())
    setFailed(false)
    import('./echarts').then(
      ({ createChart }) =>
        whenIdle(() => {
          if (closed || !box.current) return
          made = createChart(box.current)
          size.observe(box.current)
          setChart(made)
        }),
      error => {
        logWarning('图表加载失败', error)
        if (!closed) setFailed(true)
      },
    )
    return () => {
      closed = true
      size.disconnect()
      made?.dispose()
      setChart(undefined)
    }
  }, [isDue, attempt])

  return { box, chart, failed, retry: () => setAttempt(attempt + 1) }
}

/** Turns true in an idle moment before the box comes into sight, so that no page waits for what lies below. */
function useSoonSeen(box: RefObject<HTMLElement | null>): boolean {
  const [isDue, setDue] = useState(false)
  useEffect(() => whenInSight(() => whenIdle(() => setDue(true)))(box.current), [box])
  return isDue
}

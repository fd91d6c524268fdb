import { observer } from 'mobx-react-lite'
import { useMemo } from 'react'
import { ChartView } from '../../common/charts/ChartView'
import { chartTextSize } from '../../common/charts/chartText'
import { type CountPoint, countChartOption, countTip } from './countChartOption'

/** Fills its box. The same points must come as the same list, else the chart is drawn anew. */
export const CountChart = observer(({ points }: { points: readonly CountPoint[] }) => {
  const fontSize = chartTextSize(12)
  const option = useMemo(() => countChartOption(points, fontSize), [points, fontSize])
  const tip = useMemo(() => countTip(points), [points])
  return <ChartView option={option} tip={tip} />
})

/*
 * Shows how one water quality indicator of a station developed, with its trend, a chart, the
 * extremes and some explanation. The page creates an IndicatorHistoryModel and reads its derived
 * values; PeriodChips moves the model's history to another period, after which chart, statistics
 * and trend follow from the new records. The current value is handed in by whoever opens the page,
 * so neither a refresh nor another period changes it.
 */
import { Droplets, Fish, Lightbulb } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { CardColumn, LabelValueRow, SoftCard } from '../../common/controls/cards'
import { Page } from '../../common/controls/Page'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { dash } from '../../common/format'
import { LoadView } from '../../common/loading/loadStateViews'
import { usePageModel } from '../../common/PageLife'
import { IndicatorHistoryModel } from './IndicatorHistoryModel'
import styles from './IndicatorHistoryPage.module.css'
import { indicatorInfo } from './indicatorInfo'
import { changePercentText, trendWord } from './indicatorStatistics'
import { NamedValues } from './NamedValues'
import { firstDays, PeriodChips, yearDays } from './PeriodChips'
import { IndicatorHistoryChart } from './StationChart'
import { type IndicatorKey, indicators } from './waterQuality'

interface Props {
  stationId: string
  stationName: string
  indicator: IndicatorKey
  /** As the station's page shows it. */
  currentValue: string
}

/**
 * The days here are compared with those of the loaded subject. The first entry has to be the
 * period the model starts with, or no chip would be lit at first, and the last one has to be
 * yearDays for the chart to name months.
 */
const periods = [
  { days: firstDays, label: '近7天' },
  { days: 30, label: '近30天' },
  { days: yearDays, label: '近1年' },
]

export const IndicatorHistoryPage = observer(({ stationId, stationName, indicator, currentValue }: Props) => {
  // The model holds its station and indicator for good, so another indicator needs a model of its
  // own.
  const model = usePageModel(life => new IndicatorHistoryModel(life, stationId, indicator))
  // Read before LoadView decides what to show, so the model's getters must cope with having no
  // records yet. A change of undefined is shown as a dash without a percentage, while a change of
  // 0 is a known one and gets both word and percentage.
  const { history, readings, stats, change } = model
  const { label, unit } = indicators[indicator]
  const info = indicatorInfo[indicator]
  return (
    <Page title={`${label}趋势`} onRefresh={history.refresh} bare>
      <LoadView state={history}>
        {() => (
          <CardColumn>
            <section className={styles.current}>
              <div>
                <p className={styles.station}>
                  {label} · {stationName}
                </p>
                当前值
                <p>
                  <ValueWithUnit className={styles.value} value={currentValue} unit={unit} />
                </p>
              </div>
              <div className={styles.trend}>
                趋势
                <strong>{change === undefined ? dash : trendWord(change)}</strong>
                {change !== undefined && changePercentText(change)}
              </div>
            </section>
            <SoftCard className={styles.history}>
              <PeriodChips history={history} station={stationId} periods={periods} />
              <IndicatorHistoryChart
                readings={readings}
                indicator={indicator}
                yearly={history.subject?.days === yearDays}
              />
              <NamedValues
                values={[
                  { label: '最小', value: stats.lowest },
                  { label: '平均', value: stats.mean },
                  { label: '最大', value: stats.highest },
                ]}
              />
            </SoftCard>
            <SoftCard icon={Droplets} title="对水质的影响" className={styles.text}>
              <p>{info.waterEffect}</p>
              <LabelValueRow label="理想范围:" value={info.idealRange} />
            </SoftCard>
            <SoftCard icon={Fish} title="对垂钓的影响" className={styles.text}>
              {info.fishingEffect}
            </SoftCard>
            <SoftCard icon={Lightbulb} title="小贴士" className={styles.text}>
              {info.summary}。建议关注该指标的变化趋势，选择水质良好的钓点，可显著提高渔获。
            </SoftCard>
          </CardColumn>
        )}
      </LoadView>
    </Page>
  )
})

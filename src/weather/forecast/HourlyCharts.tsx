import { observer } from 'mobx-react-lite'
import { useEffect, useMemo, useState } from 'react'
import { ChartView } from '../../common/charts/ChartView'
import { chartTextSize } from '../../common/charts/chartText'
import { ChoiceChip, ChoiceChips } from '../../common/controls/ChoiceChip'
import { SoftCard } from '../../common/controls/cards'
import type { Units } from '../../common/units'
import styles from './HourlyCharts.module.css'
import { weatherChartOption } from './hourlyChartOptions'
import { type WeatherChartKind, weatherChartTabs, weatherChartTip } from './hourlyChartSeries'
import { nearestHourIndex } from './hourlyWeather'
import type { WeatherSnapshot } from './weatherSnapshot'

/** The next 24 hours, one pair of quantities at a time. */
export const HourlyCharts = observer(({ weather, units }: { weather: WeatherSnapshot; units: Units }) => {
  const { hourly, isRaining } = weather
  const fontSize = chartTextSize(12)
  const [kind, setKind] = useState<WeatherChartKind>(isRaining ? 'precipCloud' : 'temp')
  // Rain that sets in matters more than what was looked at.
  useEffect(() => {
    if (isRaining) setKind('precipCloud')
  }, [isRaining])

  const option = useMemo(
    () => weatherChartOption(kind, hourly, units, fontSize),
    [kind, hourly, units, fontSize],
  )
  const tip = useMemo(() => weatherChartTip(kind, hourly, units), [kind, hourly, units])
  if (hourly.length === 0) return null
  return (
    <section className={styles.charts}>
      <ChoiceChips>
        {(Object.entries(weatherChartTabs) as [WeatherChartKind, string][]).map(([each, label]) => (
          <ChoiceChip key={each} chosen={each === kind} onChoose={() => setKind(each)}>
            {label}
          </ChoiceChip>
        ))}
      </ChoiceChips>
      <SoftCard>
        <div className={styles.box}>
          <ChartView option={option} tip={tip} tipAt={nearestHourIndex(hourly)} />
        </div>
      </SoftCard>
    </section>
  )
})

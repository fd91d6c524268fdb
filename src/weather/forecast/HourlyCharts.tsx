/*
 * Lets the user switch between the hourly charts with a row of chips and hands the chosen kind,
 * with all the hours, to HourlyCurve. The choice is kept in this component; rain can override it.
 */
import { observer } from 'mobx-react-lite'
import { useEffect, useState } from 'react'
import { ChoiceChip, ChoiceChips } from '../../common/controls/ChoiceChip'
import { SoftCard } from '../../common/controls/cards'
import type { Units } from '../../common/units'
import styles from './HourlyCharts.module.css'
import { HourlyCurve } from './HourlyCurve'
import { type WeatherChartKind, weatherChartTabs } from './hourlyChartSeries'
import type { WeatherSnapshot } from './weatherSnapshot'

/** The next 24 hours, one pair of quantities at a time. */
export const HourlyCharts = observer(({ weather, units }: { weather: WeatherSnapshot; units: Units }) => {
  const { hourly, isRaining } = weather
  const [kind, setKind] = useState<WeatherChartKind>(isRaining ? 'precipCloud' : 'temp')
  // When rain begins, the chart of the rain replaces the one that the user has chosen.
  useEffect(() => {
    // This depends on isRaining alone, so a choice made during the rain stays until the rain stops
    // and begins again. The end of the rain changes nothing.
    if (isRaining) setKind('precipCloud')
  }, [isRaining])

  // HourlyCurve needs at least one hour. This return has to stay below the hooks, which React must
  // meet in the same order on every render.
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
        <HourlyCurve kind={kind} hours={hourly} units={units} />
      </SoftCard>
    </section>
  )
})

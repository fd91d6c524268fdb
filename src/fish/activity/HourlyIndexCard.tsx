/*
 * Draws the card of one hour: its score, weather, temperature, pressure, wind and humidity.
 * Amounts are converted to the units of the user's settings, and since these are read inside an
 * observer, a change of unit redraws the card.
 */
import { observer } from 'mobx-react-lite'
import { SoftCard } from '../../common/controls/cards'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { dash } from '../../common/format'
import { hourText } from '../../common/hourWindow'
import { percentOf } from '../../common/sky/airTexts'
import { WeatherIcon } from '../../common/sky/WeatherIcon'
import { type Amount, pressures, temperatures, windSpeeds } from '../../common/units'
import { windGradeOf } from '../../shared/sky/words'
import { userSettings } from '../../store/userSettings'
import type { HourlyIndex } from './fishIndexData'
import styles from './HourlyIndexCard.module.css'

export const HourlyIndexCard = observer(({ item, golden }: { item: HourlyIndex; golden: boolean }) => {
  const { temperatureUnit, pressureUnit, windSpeedUnit } = userSettings.current
  // Both can be undefined, and the checks below ask for exactly that, so a calm of 0 still gets
  // its grade and a gust of 0 its row.
  const { windSpeed, gust } = item
  // Shared by wind and gust so that both stand in the same unit. The grade is taken from the
  // unconverted speed and doesn't depend on the setting.
  const wind = (speed?: number) => windSpeeds.amount(speed, windSpeedUnit)
  return (
    <SoftCard className={`${styles.card} ${golden ? styles.golden : ''}`}>
      <header className={styles.header}>
        <span>{hourText(item.hour)}</span>
        <b>{item.score ?? dash}</b>
      </header>
      <div className={styles.sky}>
        <WeatherIcon code={item.weather} size={36} />
        <ValueWithUnit {...temperatures.amount(item.temperature, temperatureUnit)} />
      </div>
      <Row label="压" amount={pressures.amount(item.pressure, pressureUnit)} />
      <Row
        label="风"
        grade={windSpeed === undefined ? '' : `${windGradeOf(windSpeed)}级 `}
        amount={wind(windSpeed)}
      />
      {gust !== undefined && <Row label="阵" amount={wind(gust)} />}
      <Row label="湿" amount={percentOf(item.humidity)} />
    </SoftCard>
  )
})

interface RowProps {
  label: string
  /**
   * Put directly before the amount, so it brings its own trailing space.
   */
  grade?: string
  amount: Amount
}

const Row = ({ label, grade, amount }: RowProps) => (
  <div className={styles.row}>
    <span>{label}</span>
    <span>
      {grade}
      <ValueWithUnit {...amount} />
    </span>
  </div>
)

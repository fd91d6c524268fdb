import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { SoftCard } from '../../common/controls/cards'
import { dash } from '../../common/format'
import { fullHour } from '../../common/hourWindow'
import { humidityPercent } from '../../common/sky/figures'
import { WeatherIcon } from '../../common/sky/WeatherIcon'
import { windGradeOf } from '../../common/sky/words'
import { pressures, temperatures, windSpeeds } from '../../common/units'
import { userSettings } from '../../store/userSettings'
import type { HourlyIndex } from './fishIndexData'
import styles from './HourlyIndexCard.module.css'

export const HourlyIndexCard = observer(({ item, golden }: { item: HourlyIndex; golden: boolean }) => {
  const { temperatureUnit, pressureUnit, windSpeedUnit } = userSettings.current
  const { pressure, windSpeed, gust } = item
  return (
    <SoftCard className={`${styles.card} ${golden ? styles.golden : ''}`}>
      <header className={styles.header}>
        <span>{fullHour(item.hour)}</span>
        <b>{item.score ?? dash}</b>
      </header>
      <div className={styles.sky}>
        <WeatherIcon code={item.weather} size={36} />
        <span>{temperatures.text(item.temperature, temperatureUnit)}</span>
      </div>
      <Row label="压">{pressures.text(pressure, pressureUnit)}</Row>
      <Row label="风">
        {windSpeed === undefined
          ? dash
          : `${windGradeOf(windSpeed)}级 ${windSpeeds.text(windSpeed / 3.6, windSpeedUnit)}`}
      </Row>
      {gust !== undefined && <Row label="阵">{windSpeeds.text(gust / 3.6, windSpeedUnit)}</Row>}
      <Row label="湿">{humidityPercent(item.humidity)}</Row>
    </SoftCard>
  )
})

function Row({ label, children }: { label: string; children: ReactNode }) {
  return (
    <div className={styles.row}>
      <span>{label}</span>
      <span>{children}</span>
    </div>
  )
}

import { CloudRain, Droplets, Gauge, Wind } from 'lucide-react'
import type { CSSProperties } from 'react'
import { SoftCard } from '../../common/controls/cards'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { formatDay } from '../../common/days'
import { percentOf, precipitationIntensity } from '../../common/sky/figures'
import { WeatherIcon } from '../../common/sky/WeatherIcon'
import { pressures, temperatureRangeWithUnit, temperatures, type Units, windSpeeds } from '../../common/units'
import styles from './CurrentCard.module.css'
import { skyMood } from './skyMood'
import { WeatherMetricTile } from './WeatherMetricTile'
import type { WeatherSnapshot } from './weatherSnapshot'

export function CurrentCard({ weather, units }: { weather: WeatherSnapshot; units: Units }) {
  const { regionName, forecastKeypoint, todayTemperature } = weather
  const unit = units.temperatureUnit
  return (
    <SoftCard className={styles.card} style={{ '--mood': skyMood(weather.skycon) } as CSSProperties}>
      {(regionName || forecastKeypoint) && (
        <div className={styles.head}>
          {regionName && <span className={styles.region}>{regionName}</span>}
          <time className={styles.time}>{formatDay(weather.loadedAt, 'MM-dd HH:mm')}</time>
        </div>
      )}
      <div className={styles.main}>
        <ValueWithUnit
          className={styles.temperature}
          value={temperatures.figure(weather.temperature, unit)}
          unit={temperatures.label(unit)}
        />
        <div className={styles.sky}>
          <WeatherIcon code={weather.skycon} size={54} />
          {weather.skyconText}
        </div>
      </div>
      <p className={styles.summary}>
        高低温 {temperatureRangeWithUnit(todayTemperature, unit)} ·{' '}
        <span>
          体感 {temperatures.figure(weather.apparentTemperature, unit)}
          {temperatures.label(unit)}
        </span>
      </p>
      {forecastKeypoint && <p className={styles.keypoint}>{forecastKeypoint}</p>}
      <div className={styles.metrics}>
        <WeatherMetricTile
          icon={Wind}
          colour="#2d7ff9"
          label="风速"
          amount={windSpeeds.amount(weather.windSpeed, units.windSpeedUnit)}
        />
        <WeatherMetricTile
          icon={Droplets}
          colour="#0f9d8a"
          label="湿度"
          amount={percentOf(weather.humidity)}
        />
        <WeatherMetricTile
          icon={Gauge}
          colour="#c26a2d"
          label="气压"
          amount={pressures.amount(weather.pressure, units.pressureUnit)}
        />
        <WeatherMetricTile
          icon={CloudRain}
          colour="#2aa6c8"
          label="降水"
          amount={precipitationIntensity(weather.precipitationIntensity)}
        />
      </div>
    </SoftCard>
  )
}

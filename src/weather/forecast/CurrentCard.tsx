/*
 * Draws the card of the present weather from one snapshot: where and when it was loaded, the
 * temperature with its sky, the day's range, and a row of four metrics. The snapshot's figures go
 * through the unit helpers here, with the units that the user has chosen, so the small tile
 * component gets amounts that are ready to show. The sky code also picks the card's background,
 * which reaches the stylesheet as the variable --mood.
 */
import { CloudRain, Droplets, Gauge, type LucideIcon, Wind } from 'lucide-react'
import type { CSSProperties } from 'react'
import { SoftCard } from '../../common/controls/cards'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { formatDay, withYear } from '../../common/days'
import { percentOf, precipitationIntensity } from '../../common/sky/airTexts'
import { WeatherIcon } from '../../common/sky/WeatherIcon'
import {
  type Amount,
  pressures,
  temperatureRangeWithUnit,
  temperatures,
  type Units,
  windSpeeds,
} from '../../common/units'
import styles from './CurrentCard.module.css'
import type { WeatherSnapshot } from './weatherSnapshot'

/**
 * The head with source and load time appears when there is a region name or a key point. With
 * neither of them the card starts at the temperature.
 */
export function CurrentCard({ weather, units }: { weather: WeatherSnapshot; units: Units }) {
  const { regionName, forecastKeypoint, todayTemperature } = weather
  const unit = units.temperatureUnit
  return (
    <SoftCard className={styles.card} style={{ '--mood': skyMood(weather.skycon) } as CSSProperties}>
      {(regionName || forecastKeypoint) && (
        <div className={styles.head}>
          {regionName && <span className={styles.region}>{regionName}</span>}
          <span className={styles.time}>
            {weather.source}{' '}
            <time>{formatDay(weather.loadedAt, withYear(weather.loadedAt, 'MM-dd HH:mm'))}</time>
          </span>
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
        <span>高低温 {temperatureRangeWithUnit(todayTemperature, unit)}</span>
        <span>
          体感 {temperatures.figure(weather.apparentTemperature, unit)}
          {temperatures.label(unit)}
        </span>
      </p>
      {forecastKeypoint && <p className={styles.keypoint}>{forecastKeypoint}</p>}
      <div className={styles.metrics}>
        <Metric
          icon={Wind}
          colour="#2d7ff9"
          label="风速"
          amount={windSpeeds.amount(weather.windSpeed, units.windSpeedUnit)}
        />
        <Metric icon={Droplets} colour="#0f9d8a" label="湿度" amount={percentOf(weather.humidity)} />
        <Metric
          icon={Gauge}
          colour="#c26a2d"
          label="气压"
          amount={pressures.amount(weather.pressure, units.pressureUnit)}
        />
        <Metric
          icon={CloudRain}
          colour="#2aa6c8"
          label="降水"
          amount={precipitationIntensity(weather.precipitation)}
        />
      </div>
    </SoftCard>
  )
}

interface MetricProps {
  icon: LucideIcon
  colour: string
  label: string
  /**
   * Figure and unit together, already converted: it is spread into ValueWithUnit as it is.
   */
  amount: Amount
}

function Metric({ icon: Icon, colour, label, amount }: MetricProps) {
  return (
    <div className={styles.metric}>
      <Icon color={colour} />
      <ValueWithUnit {...amount} className={styles.value} />
      <span className={styles.label}>{label}</span>
    </div>
  )
}

/** A pale background colour for the card of the present weather, by its sky code. */
function skyMood(skycon: string): string {
  // The order of these tests decides. Night comes first, so a code such as CLEAR_NIGHT gets the
  // night colour, and so would a rainy one with that ending.
  if (skycon.endsWith('_NIGHT')) return '#dde1f6'
  // SLEET is matched here, before snow, and so takes the colour of rain.
  if (/RAIN|SHOWER|HAIL|SLEET/.test(skycon)) return '#d3e5fa'
  if (/SNOW/.test(skycon)) return '#dff1fb'
  if (/HAZE|DUST|SAND/.test(skycon)) return '#f3e6d2'
  // Only the exact code CLEAR_DAY is sunny. Cloud, wind, an empty code or one that is new to the
  // app all end at the neutral blue-grey.
  return skycon === 'CLEAR_DAY' ? '#ffefc9' : '#dfe9f4'
}

/*
 * Shows four weather values in the user's units, a warning if there is one and, unless the water
 * is closed, how the fish bite today with a bar for each hour. Missing values are shown as a dash,
 * so the cells keep their places.
 */
import { observer } from 'mobx-react-lite'
import { clamp } from '../../base/numbers'
import { SoftCard } from '../../common/controls/cards'
import { NamedValue } from '../../common/controls/ValueWithUnit'
import { dash } from '../../common/format'
import { type Amount, pressures, temperatures } from '../../common/units'
import { skyShortName, windDirectionName, windGradeOf } from '../../shared/sky/words'
import { userSettings } from '../../store/userSettings'
import styles from './WeatherAndBiteCard.module.css'
import type { WaterWeather, WeatherNow } from './waterDetail'

interface Props {
  weather: WaterWeather
  /** Nobody may fish there, so the card does not say how the fish bite. */
  closed: boolean
}

/** The weather at a water now, and how its fish bite today. */
export const WeatherAndBiteCard = observer(({ weather, closed }: Props) => {
  const { temperatureUnit, pressureUnit } = userSettings.current
  const { temperature, skycon, wind, pressure, warning, dayIndex } = weather
  // A sky code without a short name is shown as it came; only a missing one becomes a dash.
  const cells: Record<string, Amount> = {
    温度: temperatures.amount(temperature, temperatureUnit),
    天气: { value: skycon === undefined ? dash : (skyShortName(skycon) ?? skycon) },
    风力: { value: windText(wind) },
    气压: pressures.amount(pressure, pressureUnit),
  }
  return (
    <SoftCard className={styles.card} title={closed ? '天气' : '天气与鱼情'} trailing={weather.source}>
      <dl className={styles.weather}>
        {Object.entries(cells).map(([label, amount]) => (
          <NamedValue key={label} label={label} {...amount} />
        ))}
      </dl>
      {warning && <p className={styles.warning}>{warning}</p>}
      {!closed && <Bite dayIndex={dayIndex} hourlyIndex={weather.hourlyIndex} />}
    </SoftCard>
  )
})

/**
 * Bars are kept between 10 and 100 percent of the height, so an index of 3 still shows as 10.
 * Every third bar is labelled: those at 0, 3, 6 and so on. Without hourly values the list is left
 * out. A missing day index gives a dash without a level, while 0 is shown as a weak one.
 */
const Bite = ({ dayIndex, hourlyIndex }: Pick<WaterWeather, 'dayIndex' | 'hourlyIndex'>) => (
  <div className={styles.bite}>
    <p>
      今日鱼口指数
      <b className={dayIndex === undefined ? undefined : biteLevel(dayIndex)}>{dayIndex ?? dash}</b>
    </p>
    {hourlyIndex.length > 0 && (
      <ol className={styles.hours}>
        {hourlyIndex.map(({ hour, index }, place) => (
          <li key={hour || place} className={biteLevel(index)}>
            <i style={{ height: `${clamp(index, 10, 100)}%` }} />
            <span>{place % 3 === 0 && hour}</span>
          </li>
        ))}
      </ol>
    )}
  </div>
)

function windText(wind: WeatherNow['wind']): string {
  // Compared with undefined, so a direction or speed of 0 still counts as known. Either one
  // missing gives a dash.
  if (wind?.direction === undefined || wind.speed === undefined) return dash
  return `${windDirectionName(wind.direction)} ${windGradeOf(wind.speed)}级`
}

/**
 * Each bound belongs to the higher level: 59 is weak, 60 and 77 are fair, 78 is strong.
 */
const biteLevel = (index: number) => (index < 60 ? styles.weak : index < 78 ? styles.fair : styles.strong)

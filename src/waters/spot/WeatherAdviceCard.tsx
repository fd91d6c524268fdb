/*
 * Shows the day's temperature and wind as two tiles, with the server's or the app's advice below
 * them. The texts come from dayTemperature and windText, which turn unknown values into a dash, so
 * both tiles stay in place whatever is missing.
 */
import { Lightbulb, Thermometer, Wind } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import type { ReactNode } from 'react'
import { SoftCard } from '../../common/controls/cards'
import { ValueWithUnit } from '../../common/controls/ValueWithUnit'
import type { Amount } from '../../common/units'
import { windGradeDescription } from '../../shared/sky/words'
import { userSettings } from '../../store/userSettings'
import type { SpotWeather } from './spotDetail'
import styles from './WeatherAdviceCard.module.css'
import { dayTemperature, windText } from './weatherTexts'

interface Props {
  weather: SpotWeather
  /** No weather is good for fishing there. */
  closed: boolean
}

/**
 * Being an observer, the card is drawn again when the temperature unit changes in the settings.
 * The closed flag changes the title alone; the suggestion is shown whenever it is there, so
 * spotNow has to take it away beforehand.
 */
export const WeatherAdviceCard = observer(({ weather, closed }: Props) => (
  <SoftCard title={closed ? '天气' : '天气建议'} trailing={weather.source}>
    <div className={styles.tiles}>
      <Tile
        icon={<Thermometer />}
        label="温度"
        amount={dayTemperature(weather, userSettings.current.temperatureUnit)}
        note={weather.comfort?.desc}
      />
      <Tile
        icon={<Wind />}
        label="风力"
        amount={{ value: windText(weather) }}
        note={weather.wind === undefined ? undefined : windGradeDescription(weather.wind)}
      />
    </div>
    {weather.suggestion && (
      <p className={styles.advice}>
        <Lightbulb />
        <b>今日建议:</b> {weather.suggestion}
      </p>
    )}
  </SoftCard>
))

interface TileProps {
  icon: ReactNode
  label: string
  amount: Amount
  note?: string
}

/**
 * The amount is spread into ValueWithUnit, so a text that carries its own unit, such as 2-4级,
 * comes without one.
 */
const Tile = ({ icon, label, amount, note }: TileProps) => (
  <div className={styles.tile}>
    <span className={styles.label}>
      {icon}
      {label}
    </span>
    <ValueWithUnit className={styles.value} {...amount} />
    <span>{note}</span>
  </div>
)

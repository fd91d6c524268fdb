import { observer } from 'mobx-react-lite'
import { type ComponentProps, type CSSProperties, memo } from 'react'
import { NamedValue, type ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { dash } from '../../common/format'
import { isOver, overText } from '../../common/hourWindow'
import { percentOf, precipitationIntensity } from '../../common/sky/airTexts'
import { WeatherIcon } from '../../common/sky/WeatherIcon'
import { windDirectionShortName } from '../../common/sky/words'
import { distances, pressures, temperatures, waterHeights, windSpeeds } from '../../common/units'
import { userSettings } from '../../store/userSettings'
import { TermIcon } from '../TermDialog'
import type { TideTermKey } from '../terms'
import styles from './SelectedHour.module.css'
import type { TideDetailModel } from './TideDetailModel'
import type { TideHourWeather } from './tideDetail'
import { windowTexts } from './tideReadings'

/** What the hour under the finger is like, and the day's hours worth going out. */
export const SelectedHour = observer(({ model }: { model: TideDetailModel }) => (
  <>
    <Conditions weather={model.selectedHour?.weather ?? {}} />
    <Windows model={model} />
  </>
))

const Windows = observer(({ model }: { model: TideDetailModel }) => {
  const { foragingWindows, presentHour } = model
  const { fishingWindows = [], fishName } = model.detail ?? {}
  const foraging = windowTexts(foragingWindows)
  const fishing = windowTexts(fishingWindows, presentHour)
  const rows = Math.max(1, foraging.length, fishing.length)
  const areOver = fishing.length > 0 && fishingWindows.every(window => isOver(window, presentHour))
  return (
    <div className={styles.windows}>
      <WindowList title="赶海" colour="#115e59" texts={foraging} rows={rows} />
      <WindowList
        title={fishName ? `鱼口 · ${fishName}` : '鱼口'}
        colour="#9a3412"
        texts={fishing}
        rows={rows}
        areOver={areOver}
      />
    </div>
  )
})

const Conditions = observer(({ weather }: { weather: TideHourWeather }) => {
  const { temperatureUnit, pressureUnit, windSpeedUnit, distanceUnit, lengthUnit } = userSettings.current
  const { skycon, windDirection } = weather
  const tiles: [label: string, figure: ComponentProps<typeof ValueWithUnit>, term?: TideTermKey][] = [
    ['天气', { value: skycon && <WeatherIcon code={skycon} size={20} /> }],
    ['气压', pressures.amount(weather.pressure, pressureUnit), 'pressure'],
    ['云量', percentOf(weather.cloud), 'cloudCover'],
    [
      '风向',
      { value: windDirection === undefined ? dash : windDirectionShortName(windDirection) },
      'windDirection',
    ],
    ['降雨', precipitationIntensity(weather.precipitation)],
    ['温度', temperatures.amount(weather.temperature, temperatureUnit)],
    ['湿度', percentOf(weather.humidity), 'humidity'],
    ['能见度', distances.amount(weather.visibility, distanceUnit), 'visibility'],
    ['风速', windSpeeds.amount(weather.windSpeed, windSpeedUnit), 'windSpeed'],
    ['涌浪', waterHeights.amount(weather.swell, lengthUnit)],
  ]
  return (
    <div className={styles.hour}>
      <dl className={styles.conditions}>
        {tiles.map(([name, figure, term]) => (
          <NamedValue key={name} label={<TileName name={name} term={term} />} {...figure} />
        ))}
      </dl>
    </div>
  )
})

/** The names stay as they are while a finger runs over the hours. */
const TileName = memo(({ name, term }: { name: string; term?: TideTermKey }) => (
  <>
    {name}
    {term && <TermIcon term={term} />}
  </>
))

interface WindowListProps {
  title: string
  colour: string
  texts: string[]
  /** Both lists are as long, so that the cards are of one height. */
  rows: number
  areOver?: boolean
}

function WindowList({ title, colour, texts, rows, areOver }: WindowListProps) {
  const lines = Array.from({ length: rows }, (_, id) => ({ id, text: texts[id] ?? dash }))
  return (
    <section className={styles.list} style={{ '--colour': colour } as CSSProperties}>
      <header>
        {title}
        <span className={styles.tag}>{areOver ? overText : texts.length > 0 ? '有窗' : '暂无'}</span>
      </header>
      {lines.map(({ id, text }) => (
        <p key={id} className={text === dash ? styles.none : undefined}>
          {text}
        </p>
      ))}
    </section>
  )
}

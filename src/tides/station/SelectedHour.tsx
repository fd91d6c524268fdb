/*
 * Shows the day's windows for foraging and fishing in two cards side by side, and below them the
 * conditions of the selected hour. The windows are judged against the model's present hour, so
 * their state doesn't follow the finger, whereas the tiles below do. Each card sums up its windows
 * in one tag and lists them line by line. Both cards are given the same number of lines.
 */
import { observer } from 'mobx-react-lite'
import { type ComponentProps, memo } from 'react'
import { NamedValue, type ValueWithUnit } from '../../common/controls/ValueWithUnit'
import { dash } from '../../common/format'
import { type HourWindow, isOver, overText, windowText } from '../../common/hourWindow'
import { percentOf, precipitationIntensity } from '../../common/sky/airTexts'
import { WeatherIcon } from '../../common/sky/WeatherIcon'
import { distances, pressures, temperatures, waterHeights, windSpeeds } from '../../common/units'
import { windDirectionShortName } from '../../shared/sky/words'
import { userSettings } from '../../store/userSettings'
import { TermIcon } from '../TermDialog'
import type { TideTermKey } from '../terms'
import { type Phase, phaseOf, phases } from './foraging'
import styles from './SelectedHour.module.css'
import type { TideDetailModel } from './TideDetailModel'
import type { TideHourWeather } from './tideDetail'
import { isForetold } from './tideReadings'

/** The day's hours worth going out, which must be in sight at once, and what the hour under the finger is like. */
export const SelectedHour = observer(({ model }: { model: TideDetailModel }) => (
  <>
    <Windows model={model} />
    <Conditions weather={model.selectedHour?.weather ?? {}} />
  </>
))

/**
 * Compares with undefined, so that a window starting at hour 0 counts as whole.
 */
const isWhole = ({ start, end }: HourWindow) => start !== undefined && end !== undefined

const Windows = observer(({ model }: { model: TideDetailModel }) => {
  const { detail, presentHour } = model
  // Windows lacking a start or an end are dropped here, before they can count towards the rows or
  // the tag.
  const fishing = (detail?.fishingWindows ?? []).filter(isWhole)
  const foraging = (detail?.foragingWindows ?? []).filter(isWhole)
  // Tells two kinds of empty list apart: a detail that is not foretold gives 待预报, while a foretold
  // day without windows gives 暂无. So does the time before the detail has arrived.
  const none = detail && !isForetold(detail) ? 'unknown' : 'none'
  // At least one line, so that an empty card still shows a dash. With two foraging windows and one
  // fishing window both cards get two lines.
  const rows = Math.max(1, foraging.length, fishing.length)
  // Foraging windows take their phase from phaseOf; fishing windows are only ever over or open, so
  // their card never shows 该返回.
  return (
    <div className={styles.windows}>
      <WindowList
        title="赶海"
        windows={foraging.map(window => ({ ...window, state: phaseOf(window, presentHour) }))}
        none={none}
        rows={rows}
      />
      <WindowList
        title={detail?.fishName ? `鱼口 · ${detail.fishName}` : '鱼口'}
        windows={fishing.map(window => ({
          ...window,
          state: isOver(window, presentHour) ? 'over' : 'open',
        }))}
        none={none}
        rows={rows}
      />
    </div>
  )
})

const Conditions = observer(({ weather }: { weather: TideHourWeather }) => {
  const { temperatureUnit, pressureUnit, windSpeedUnit, distanceUnit, lengthUnit } = userSettings.current
  const { skycon, windDirection } = weather
  // Each entry is a label, the props of its figure and, where there is one, the key of an
  // explained term. The label doubles as the React key and so must be unique.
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
    ['涌浪', waterHeights.amount(weather.waves, lengthUnit)],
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

/**
 * Typed by Phase, so that a new phase fails to compile until it has a text here.
 */
const stateTexts: Record<Phase | 'none' | 'unknown', string> = {
  closing: '该返回',
  open: '有窗',
  over: overText,
  none: '暂无',
  unknown: '待预报',
}
type State = keyof typeof stateTexts

interface WindowListProps {
  title: string
  windows: (HourWindow & { state: Phase })[]
  /** What it means that there are no windows. */
  none: State
  /** Both lists are as long, so that the cards are of one height. */
  rows: number
}

function WindowList({ title, windows, none, rows }: WindowListProps) {
  // The order of phases is the order of precedence: the tag takes the first phase that at least
  // one window has. It falls back to none only when the list is empty.
  const state = phases.find(phase => windows.some(window => window.state === phase)) ?? none
  // What is over doesn't lead.
  const inOrder = windows.toSorted((a, b) => Number(a.state === 'over') - Number(b.state === 'over'))
  // Pads the list to the common length. With rows = 2 and one window, the second line has no
  // window and shows a dash. The sort above works on a copy and is stable, so windows keep their
  // given order among those that are over and among those that are not.
  const lines = Array.from({ length: rows }, (_, id) => ({ id, window: inOrder[id] }))
  return (
    <section className={styles.list}>
      <header>
        {title}
        <span className={styles.tag} data-state={state}>
          {stateTexts[state]}
        </span>
      </header>
      {lines.map(({ id, window }) => (
        <p key={id} data-state={window?.state ?? 'none'}>
          {window ? windowText(window) : dash}
          {window?.state === 'over' && ` ${overText}`}
        </p>
      ))}
    </section>
  )
}

/*
 * Lays out the weather and water at the time of a catch as a table with a single row of figures.
 * The list of columns drives both the heading and the row: each column turns the same weather
 * record into its own cell. Missing figures become dashes, and ranks become the colours of the
 * small pills. Changes since before and the final score have helpers of their own, which draw
 * through the same pill.
 */
import { TrendingDown, TrendingUp } from 'lucide-react'
import type { ReactNode } from 'react'
import { calendarDate, formatDay } from '../../common/days'
import { dash, formatNumberOrDash } from '../../common/format'
import { WeatherIcon } from '../../common/sky/WeatherIcon'
import { pressures } from '../../common/units'
import { trueNow } from '../../net/serverClock'
import { skyLongName, windDirectionName, windGradeOf } from '../../shared/sky/words'
import { hPa, valueIn } from '../../shared/unitFactors'
import styles from './ConditionsTable.module.css'
import type { CatchWeather } from './catchWeather'
import { rankColour, scoreVerdict } from './conditionColours'

/**
 * `name` is also the React key in both rows, so no two columns may share one.
 */
interface Column {
  name: string
  unit?: string
  /** Of the table's width. */
  width: number
  /**
   * `day` is used by the time column alone and is missing when the hour needs no date.
   */
  value: (weather: CatchWeather, day?: Date) => ReactNode
}

/**
 * The order here is the order on the screen. Widths are fractions: 0.125 becomes 12.5%.
 */
const columns: Column[] = [
  {
    name: '时间',
    width: 0.125,
    value: ({ hours }, day) => (
      <>
        {hours ?? dash}
        {day && <Day day={day} />}
      </>
    ),
  },
  { name: '天气', width: 0.12, value: weather => <Sky weather={weather} /> },
  {
    name: '气温',
    unit: '(℃)',
    width: 0.12,
    // Figure and pill are filled independently: without `comfort` the pill still shows, with a
    // dash in it.
    value: ({ temperature, comfort, comfortRank }) => (
      <>
        {formatNumberOrDash(temperature, 1)}
        <Pill colour={rankColour(comfortRank)}>{comfort ?? dash}</Pill>
      </>
    ),
  },
  {
    name: '气压',
    unit: '(hPa)',
    width: 0.125,
    // Only a change other than zero is converted. A missing one stays undefined and 0 stays 0, so
    // that `Change` can still tell "unknown" from "steady".
    value: ({ pressure, pressureChange, pressureRank }) => (
      <>
        {pressures.figure(pressure, 'hpa')}
        <Change change={pressureChange && valueIn(hPa, pressureChange)} decimals={2} rank={pressureRank} />
      </>
    ),
  },
  {
    name: '风向',
    unit: '(风速)',
    width: 0.125,
    // Direction and speed are compared with undefined because 0 is a real value for both. Each has
    // its own rank and colour, and the speed appears as a wind grade, not as the figure itself.
    value: ({ windDirection, windDirectionRank, windSpeed, windSpeedRank }) => (
      <>
        <span style={{ color: rankColour(windDirectionRank) }}>
          {windDirection === undefined ? dash : windDirectionName(windDirection)}
        </span>
        <Pill colour={rankColour(windSpeedRank)}>
          {windSpeed === undefined ? dash : `${windGradeOf(windSpeed)}级`}
        </Pill>
      </>
    ),
  },
  {
    name: '水温',
    unit: '(℃)',
    width: 0.12,
    value: ({ waterTemperature, waterTemperatureChange }) => (
      <>
        {formatNumberOrDash(waterTemperature, 1)}
        <Change change={waterTemperatureChange} decimals={1} />
      </>
    ),
  },
  {
    name: '水氧',
    unit: '（mg/L）',
    width: 0.12,
    // The change gets one decimal more than the amount, as small steps would vanish otherwise:
    // 0.04 would read 0.0.
    value: ({ waterOxygen, waterOxygenChange }) => (
      <>
        {formatNumberOrDash(waterOxygen, 1)}
        <Change change={waterOxygenChange} decimals={2} />
      </>
    ),
  },
  { name: '指数', unit: '(鱼情)', width: 0.125, value: ({ score }) => <Score score={score} /> },
]

interface Props {
  weather: CatchWeather
  /** Named where readers would take the hour for that of another day. */
  day?: Date
}

/** The moment of the catch in one line; a narrow screen with large texts moves it sideways. */
export const ConditionsTable = ({ weather, day }: Props) => (
  <div className={styles.frame}>
    <table className={styles.table}>
      <thead>
        <tr>
          {columns.map(({ name, unit, width }) => (
            <th key={name} style={{ width: `${width * 100}%` }}>
              {name}
              {unit && <small>{unit}</small>}
            </th>
          ))}
        </tr>
      </thead>
      <tbody>
        <tr>
          {columns.map(({ name, value }) => (
            <td key={name}>{value(weather, day)}</td>
          ))}
        </tr>
      </tbody>
    </table>
  </div>
)

/** In narrow lines, the year only when it is another. */
function Day({ day }: { day: Date }) {
  // The year comes from `trueNow`, not straight from the device's clock. In 2026 a day of 2025
  // takes two lines, 2025 and 12-31, while one of 2026 takes only the second.
  const isThisYear = calendarDate(day).year === calendarDate(new Date(trueNow())).year
  const lines = isThisYear ? ['MM-dd'] : ['yyyy', 'MM-dd']
  return lines.map(line => <small key={line}>{formatDay(day, line)}</small>)
}

/**
 * The code's own name goes first, then the description that came with the weather, then the word
 * for unknown.
 */
const Sky = ({ weather: { weather: code, weatherDesc } }: { weather: CatchWeather }) => (
  <>
    {code && <WeatherIcon code={code} size={25} />}
    <span>{(code && skyLongName(code)) ?? weatherDesc ?? '未知'}</span>
  </>
)

/** An arrow in place of a sign shows whether it rose or fell. */
function Change({ change, decimals, rank }: { change?: number; decimals: number; rank?: number }) {
  // The choice matters only for a change other than zero; the branches below draw no arrow for the
  // rest. With two decimals, -0.35 gives the falling arrow and 0.35.
  const Arrow = (change ?? 0) > 0 ? TrendingUp : TrendingDown
  return (
    <Pill colour={rankColour(rank)}>
      {change === undefined ? (
        dash
      ) : change === 0 ? (
        '-'
      ) : (
        <>
          <Arrow className={styles.arrow} />
          {Math.abs(change).toFixed(decimals)}
        </>
      )}
    </Pill>
  )
}

/**
 * Without a score there is no verdict either, so a bare dash stands in place of figure and pill.
 */
function Score({ score }: { score?: number }) {
  if (score === undefined) return dash
  const { text, colour } = scoreVerdict(score)
  return (
    <>
      <span style={{ color: colour }}>{score}</span>
      <Pill colour={colour}>{text}</Pill>
    </>
  )
}

/**
 * Appending 33 adds an alpha of 51/255, a fifth, to the background. The colour must therefore be a
 * six-digit hex one: #ff0000 becomes #ff000033, whereas a colour name would give an invalid value.
 */
const Pill = ({ colour, children }: { colour: string; children: ReactNode }) => (
  <span className={styles.pill} style={{ color: colour, background: `${colour}33` }}>
    {children}
  </span>
)

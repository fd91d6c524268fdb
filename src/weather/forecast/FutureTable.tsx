/*
 * Lays out the forecast as a table with a column for each day and a row for each quantity. Date,
 * sky picture and dangers have rows of their own in the markup, because they are more than text.
 * The remaining rows come from futureTableRows as a label, a unit and a function that turns a day
 * into its cell, so a further quantity needs just one more entry there.
 */
import { CalendarDays, TriangleAlert } from 'lucide-react'
import { SoftCard } from '../../common/controls/cards'
import { formatDay, weekdayIndex, weekdayNames } from '../../common/days'
import { dash } from '../../common/format'
import { aqiLevelText, formatWindDirection, percentFigure } from '../../common/sky/airTexts'
import { WeatherIcon } from '../../common/sky/WeatherIcon'
import { pressures, temperatureRange, temperatures, type Units, windSpeeds } from '../../common/units'
import { briefly } from '../../shared/sky/danger'
import type { DailyWeather } from './dailyWeather'
import styles from './FutureTable.module.css'

/** The coming days side by side. */
export function FutureTable({ days, units }: { days: DailyWeather[]; units: Units }) {
  // Without days there would be a card with nothing but row labels.
  if (days.length === 0) return null
  // The date's milliseconds identify a column in every row, so each day may occur once in the
  // list.
  const key = ({ date }: DailyWeather) => date.getTime()
  return (
    <SoftCard icon={CalendarDays} title="未来天气" trailing="横向查看未来天气">
      <div className={styles.scroll}>
        <table className={styles.table}>
          <thead>
            <tr>
              <th>日期</th>
              {days.map(day => (
                <th key={key(day)} className={styles.day}>
                  周{weekdayNames[weekdayIndex(day.date)]}
                  <span className={styles.small}>{formatDay(day.date, 'MM-dd')}</span>
                </th>
              ))}
            </tr>
          </thead>
          <tbody>
            <tr>
              <th>天气</th>
              {days.map(day => (
                <td key={key(day)}>
                  <WeatherIcon code={day.skycon ?? ''} size={24} />
                </td>
              ))}
            </tr>
            {days.some(({ dangers = [] }) => dangers.length > 0) && (
              <tr>
                <th>风险</th>
                {days.map(day => (
                  <td key={key(day)}>
                    <Dangers of={day} />
                  </td>
                ))}
              </tr>
            )}
            {futureTableRows(days, units).map(({ label, unit, cell }) => (
              <tr key={label}>
                <th>
                  {label}
                  {unit && <span className={styles.small}>{unit}</span>}
                </th>
                {days.map(day => (
                  <td key={key(day)}>{cell(day)}</td>
                ))}
              </tr>
            ))}
          </tbody>
        </table>
      </div>
    </SoftCard>
  )
}

function Dangers({ of: { dangers = [] } }: { of: DailyWeather }) {
  // Air of unknown quality is not named as a risk. A day with nothing else, like a day without any
  // dangers, gets the dash.
  const known = dangers.filter(danger => danger !== 'unknownAir')
  if (known.length === 0) return dash
  return (
    <div className={styles.dangers}>
      <TriangleAlert size={14} />
      {known.map(danger => (
        <span key={danger}>{briefly(danger)}</span>
      ))}
    </div>
  )
}

interface FutureTableRow {
  label: string
  unit?: string
  /**
   * Called once for each day, and returns the figure without its unit, which stands beside the
   * label.
   */
  cell: (day: DailyWeather) => string
}

/**
 * A gust of 0 is a value, a negative one is not: 0 keeps the row in the table, while -1 counts
 * like a missing figure.
 */
const hasGust = ({ gust }: DailyWeather) => gust !== undefined && gust >= 0

/** The quantities below the sky pictures. The gusts are left out when no day has any. */
function futureTableRows(days: DailyWeather[], units: Units): FutureTableRow[] {
  const temperature = temperatures.label(units.temperatureUnit)
  const wind = windSpeeds.label(units.windSpeedUnit)
  // Both temperature rows share this, so the measured and the felt range are converted alike.
  const range = (min?: number, max?: number) => temperatureRange(min, max, units.temperatureUnit)
  const speed = (value?: number) => windSpeeds.figure(value, units.windSpeedUnit)
  const gusts = {
    label: '阵风',
    unit: wind,
    cell: (day: DailyWeather) => (hasGust(day) ? speed(day.gust) : dash),
  }
  // The rows appear in this order. Their labels are the React keys and have to differ.
  return [
    { label: '气温', unit: temperature, cell: day => range(day.temperatureMin, day.temperatureMax) },
    { label: '体感', unit: temperature, cell: day => range(day.apparentMin, day.apparentMax) },
    {
      label: '气压',
      unit: pressures.label(units.pressureUnit),
      cell: day => pressures.figure(day.pressure, units.pressureUnit),
    },
    { label: '降水', unit: '%', cell: day => percentFigure(day.chanceOfRain) },
    { label: '湿度', unit: '%', cell: day => percentFigure(day.humidity) },
    { label: '风速', unit: wind, cell: day => speed(day.windSpeed) },
    { label: '风向', cell: day => formatWindDirection(day.windDirection) },
    ...(days.some(hasGust) ? [gusts] : []),
    { label: 'AQI', unit: '等级', cell: day => aqiLevelText(day.aqi) },
  ]
}

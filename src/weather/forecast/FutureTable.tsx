import { CalendarDays } from 'lucide-react'
import { SoftCard } from '../../common/controls/cards'
import { formatDay, weekdayIndex, weekdayNames } from '../../common/days'
import { WeatherIcon } from '../../common/sky/WeatherIcon'
import type { Units } from '../../common/units'
import type { DailyWeather } from './dailyWeather'
import styles from './FutureTable.module.css'
import { futureTableRows } from './futureTableRows'

/** The coming days side by side. */
export function FutureTable({ days, units }: { days: DailyWeather[]; units: Units }) {
  if (days.length === 0) return null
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

/*
 * Draws a row of buttons, one for each given day, with its sky, relative name and number. The
 * strip keeps no choice of its own: a tap goes out through `onSelectDay`, and the mark moves once
 * the parent passes a new `selectedDay`.
 */
import { dayOf } from '../base/chinaTime'
import { calendarDate, isSameDay, relativeDayLabel } from '../common/days'
import { WeatherIcon } from '../common/sky/WeatherIcon'
import { trueNow } from '../net/serverClock'
import styles from './DayStrip.module.css'

interface Props {
  days: Date[]
  selectedDay: Date
  onSelectDay: (day: Date) => void
  /**
   * Decides which day is marked as today and how the labels count; left out, the server's clock is
   * read at each render.
   */
  now?: Date
  /** Sky codes by day ("yyyy-MM-dd"); without one its place stays empty. */
  skycons?: ReadonlyMap<string, string>
  /** Over the moon page's coloured ground instead of a white page. */
  soft?: boolean
}

export function DayStrip({
  days,
  selectedDay,
  onSelectDay,
  now = new Date(trueNow()),
  skycons,
  soft,
}: Props) {
  return (
    <nav className={`${styles.strip} ${soft ? styles.soft : ''}`}>
      {days.map(day => {
        const skycon = skycons?.get(dayOf(day))
        const selected = isSameDay(day, selectedDay)
        // Independent of `selected`: one day can be both, or neither.
        const today = isSameDay(day, now)
        return (
          <button
            type="button"
            key={dayOf(day)}
            className={`${styles.day} ${today ? styles.today : ''}`}
            aria-current={selected ? 'date' : undefined}
            onClick={() => onSelectDay(day)}
          >
            <span className={styles.sky}>{skycon && <WeatherIcon code={skycon} size={22} />}</span>
            <span className={styles.label}>{relativeDayLabel(day, now)}</span>
            <span className={styles.number}>{calendarDate(day).day}</span>
            <span className={styles.bar} />
          </button>
        )
      })}
    </nav>
  )
}

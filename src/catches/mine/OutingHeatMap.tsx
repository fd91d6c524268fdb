/*
 * Draws one square for each day of the calendar, coloured by how many fish it had, with the streak
 * in the heading. It takes the counts as they come, oldest first, and the slogan shows only when
 * all of them are zero.
 */
import { SoftCard } from '../../common/controls/cards'
import { catchStreakDays } from './catchCalendar'
import styles from './OutingHeatMap.module.css'

interface Props {
  /** How many fish each day, today's last. */
  calendar: readonly number[]
  /** Stands below an empty calendar. */
  slogan: string
}

const levels = [0, 1, 2, 3]
/**
 * Three fish or more share the highest level: 1 gives level1, 7 gives level3. The legend goes
 * through the same function, so its colours match those of the days.
 */
const levelOf = (count: number) => styles[`level${Math.min(count, 3)}`]

export function OutingHeatMap({ calendar, slogan }: Props) {
  const streak = catchStreakDays(calendar)
  const isEmpty = calendar.every(count => count === 0)
  return (
    <SoftCard>
      <header className={styles.heading}>
        <h2>出钓热力图</h2>
        <small>近90天</small>
        {streak > 0 && <b>· 连续{streak}天</b>}
        <span className={styles.legend} aria-hidden>
          少
          {levels.map(level => (
            <i key={level} className={levelOf(level)} />
          ))}
          多
        </span>
      </header>
      <div className={styles.days}>
        {calendar.map((count, day) => (
          // biome-ignore lint/suspicious/noArrayIndexKey: a day is its place in the row
          <i key={day} className={levelOf(count)} />
        ))}
      </div>
      {isEmpty && <p className={styles.slogan}>{slogan}</p>}
    </SoftCard>
  )
}

import { Fragment, type ReactNode } from 'react'
import { weekdayNames } from '../common/days'
import styles from './MonthDays.module.css'
import { monthCells } from './monthGrid'

interface Props {
  month: Date
  className?: string
  /** What stands for a day. */
  children: (day: Date) => ReactNode
}

/** A month's days, a line for each week. */
export function MonthDays({ month, className = '', children }: Props) {
  return (
    <div className={`${styles.days} ${className}`}>
      {monthCells(month).map((day, i) => (
        // biome-ignore lint/suspicious/noArrayIndexKey: a month's cells keep their places
        <Fragment key={i}>{day ? children(day) : <span />}</Fragment>
      ))}
    </div>
  )
}

export const Weekdays = () => (
  <div className={styles.weekdays}>
    {weekdayNames.map(name => (
      <span key={name}>{name}</span>
    ))}
  </div>
)

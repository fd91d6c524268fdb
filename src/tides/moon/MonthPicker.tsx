/*
 * Shows the twelve months of a year in a dialog and hands back the first day of the one tapped.
 * The arrows change only the year on display; the dialog's `close` serves as `pick`, so a tap on a
 * month both answers and closes.
 */
import { ChevronLeft, ChevronRight } from 'lucide-react'
import { useState } from 'react'
import { calendarDate, dayAt, isSameDay } from '../../common/days'
import { showPanel } from '../../common/popups/dialogs'
import styles from './MonthPicker.module.css'

/** The first day of the month that is tapped; nothing when the dialog is left otherwise. */
export const pickMonth = (initial: Date) =>
  showPanel<Date>(close => <Months initial={initial} pick={close} />)

/**
 * `initial` must be the first of its month, as a button is pressed only on the same day: 1 June
 * marks June, 15 June marks nothing.
 */
function Months({ initial, pick }: { initial: Date; pick: (month: Date) => void }) {
  const [year, setYear] = useState(calendarDate(initial).year)
  return (
    <>
      <header className={styles.year}>
        <button type="button" aria-label="上一年" onClick={() => setYear(year - 1)}>
          <ChevronLeft />
        </button>
        {year}年
        <button type="button" aria-label="下一年" onClick={() => setYear(year + 1)}>
          <ChevronRight />
        </button>
      </header>
      <div className={styles.months}>
        {Array.from({ length: 12 }, (_, i) => dayAt(year, i, 1)).map((month, i) => (
          <button
            type="button"
            key={month.getTime()}
            aria-pressed={isSameDay(month, initial)}
            onClick={() => pick(month)}
          >
            {i + 1}月
          </button>
        ))}
      </div>
    </>
  )
}

/*
 * Asks for a year and a month in a dialog and turns the answer into a date. The dialog only tells
 * whether the user confirmed, so the fields report each change to a variable outside React, which
 * is read once the dialog has closed.
 */
import { useState } from 'react'
import { clamp } from '../../base/numbers'
import { calendarDate, dayAt } from '../../common/days'
import { askQuestion } from '../../common/popups/dialogs'
import styles from './YearMonthPicker.module.css'

const years = Array.from({ length: 101 }, (_, i) => 2000 + i)
const months = Array.from({ length: 12 }, (_, i) => i + 1)

/** The first day of the month that the user chooses; nothing when they don't. */
export async function pickYearMonth(month: Date): Promise<Date | undefined> {
  const shown = calendarDate(month)
  // Months count from 0 in calendarDate and from 1 in the fields, hence the 1 added here and taken
  // off again below. A month of 1999 opens as the same month of 2000.
  let picked = { year: clamp(shown.year, 2000, 2100), month: shown.month + 1 }
  const content = (
    <YearMonthFields
      initial={picked}
      onChange={changed => {
        picked = changed
      }}
    />
  )
  const confirmed = await askQuestion({ title: '选择年月', content })
  return confirmed ? dayAt(picked.year, picked.month - 1, 1) : undefined
}

interface YearMonth {
  year: number
  month: number
}

function YearMonthFields({
  initial,
  onChange,
}: {
  initial: YearMonth
  onChange: (picked: YearMonth) => void
}) {
  const [picked, setPicked] = useState(initial)
  const change = (part: Partial<YearMonth>) => {
    // Worked out once for both calls, as the state itself changes only with the next render.
    const changed = { ...picked, ...part }
    setPicked(changed)
    onChange(changed)
  }
  return (
    <div className={styles.fields}>
      <label>
        年份
        <select value={picked.year} onChange={event => change({ year: Number(event.target.value) })}>
          {years.map(year => (
            <option key={year} value={year}>{`${year}年`}</option>
          ))}
        </select>
      </label>
      <label>
        月份
        <select value={picked.month} onChange={event => change({ month: Number(event.target.value) })}>
          {months.map(month => (
            <option key={month} value={month}>{`${month}月`}</option>
          ))}
        </select>
      </label>
    </div>
  )
}

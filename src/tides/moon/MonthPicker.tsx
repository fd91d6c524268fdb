import { ChevronLeft, ChevronRight } from 'lucide-react'
import { useState } from 'react'
import { showPanel } from '../../common/overlays/dialogs'
import styles from './MonthPicker.module.css'

/** The first day of the month that is tapped; nothing when the dialog is left otherwise. */
export const pickMonth = (initial: Date) =>
  showPanel<Date>(close => <Months initial={initial} pick={close} />)

function Months({ initial, pick }: { initial: Date; pick: (month: Date) => void }) {
  const [year, setYear] = useState(initial.getFullYear())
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
        {Array.from({ length: 12 }, (_, i) => new Date(year, i, 1)).map(month => (
          <button
            type="button"
            key={month.getMonth()}
            aria-pressed={month.getTime() === new Date(initial.getFullYear(), initial.getMonth()).getTime()}
            onClick={() => pick(month)}
          >
            {month.getMonth() + 1}月
          </button>
        ))}
      </div>
    </>
  )
}

/*
 * Shows a month of days with their tides, a header to change the month, and an almanac of the
 * selected day. A calendar model of its own holds the month and the selection, while the tide
 * ranges come from the page's model. The header, the cells and the almanac all get their range
 * from the same call, so they agree on the selected day. Taps go to the calendar model, and the
 * views are redrawn from it.
 */
import { ChevronDown, ChevronLeft, ChevronRight } from 'lucide-react'
import { observer } from 'mobx-react-lite'
import { useState } from 'react'
import { dayOf } from '../../base/chinaTime'
import { SoftCard } from '../../common/controls/cards'
import { calendarDate, isSameDay } from '../../common/days'
import { lunarDaySummaryOf } from '../lunarCalendar'
import { MonthDays, Weekdays } from '../MonthDays'
import { monthTitle } from '../monthGrid'
import type { TideRange } from '../tideRange'
import styles from './TideCalendar.module.css'
import { TideCalendarModel } from './TideCalendarModel'
import type { TideDetailModel } from './TideDetailModel'
import { pickYearMonth } from './YearMonthPicker'

export const TideCalendar = observer(({ page }: { page: TideDetailModel }) => {
  // The initializer runs once, so month and selection survive redrawing. The calendar model stays
  // bound to the page it was first given.
  const [model] = useState(() => new TideCalendarModel(page))
  const { calendarSelectedDay: selected, calendarMonth: month } = model
  // The button back to today shows only while another day is selected. The key on the month's time
  // gives each month a fresh grid instead of reusing the old one.
  return (
    <SoftCard>
      <MonthHeader model={model} tideRange={page.tideRangeOn(selected)} />
      {!model.isTodaySelected && (
        <button type="button" className={styles.today} onClick={() => model.backToToday()}>
          当前
        </button>
      )}
      <Weekdays />
      <MonthDays key={month.getTime()} month={month}>
        {day => (
          <DayCell
            day={day}
            tideRange={page.tideRangeOn(day)}
            selected={isSameDay(day, selected)}
            today={isSameDay(day, model.today)}
            select={() => model.selectCalendarDay(day)}
          />
        )}
      </MonthDays>
      <DayAlmanac day={selected} tideRange={page.tideRangeOn(selected)} />
    </SoftCard>
  )
})

const MonthHeader = observer(({ model, tideRange }: { model: TideCalendarModel; tideRange: TideRange }) => {
  const { calendarSelectedDay: selected, calendarMonth: month } = model
  // The picker opens at the month shown. If it ends without a choice, the month stays as it is.
  const pickCalendarMonth = async () => {
    const picked = await pickYearMonth(month)
    if (picked) model.showMonth(picked)
  }
  return (
    <header className={styles.header}>
      <button type="button" aria-label="上个月" className={styles.arrow} onClick={() => model.shiftMonth(-1)}>
        <ChevronLeft />
      </button>
      <button type="button" className={styles.title} onClick={pickCalendarMonth}>
        <strong>
          {monthTitle(month)}
          <ChevronDown />
        </strong>
        当前选择：
        <span>
          {dayOf(selected)} · {tideRange}
        </span>
      </button>
      <button type="button" aria-label="下个月" className={styles.arrow} onClick={() => model.shiftMonth(1)}>
        <ChevronRight />
      </button>
    </header>
  )
})

/**
 * The cell holds no state and knows no model: whether it is selected or today is worked out by the
 * calendar, and a tap goes back through select.
 */
interface DayCellProps {
  day: Date
  tideRange: TideRange
  selected: boolean
  today: boolean
  select: () => void
}

function DayCell({ day, tideRange, selected, today, select }: DayCellProps) {
  // aria-pressed carries the selection and data-tide the range, while today is marked by a class,
  // so a cell can be today and selected at once.
  return (
    <button
      type="button"
      className={`${styles.day} ${today ? styles.isToday : ''}`}
      aria-pressed={selected}
      data-tide={tideRange}
      onClick={select}
    >
      <b>{calendarDate(day).day}</b>
      <span>{lunarDaySummaryOf(day).dayText}</span>
      <em>{tideRange}</em>
    </button>
  )
}

function DayAlmanac({ day, tideRange }: { day: Date; tideRange: TideRange }) {
  // The same summary that gives a cell its lunar day, so the two texts match.
  const { dayText, solarTerm, festivals, suitable, avoid } = lunarDaySummaryOf(day)
  // join gives an empty string for an empty list, which is falsy and becomes 无; the line itself
  // stays.
  const listed = (names: string[]) => names.join('、') || '无'
  return (
    <div className={styles.almanac}>
      <h3>
        {dayOf(day)}
        <span>{tideRange}</span>
        {solarTerm && <span>{solarTerm}</span>}
      </h3>
      <p>
        农历 {dayText} · 潮况 {tideRange}
      </p>
      <p>节日 {listed(festivals)}</p>
      <p>宜 {listed(suitable)}</p>
      <p>忌 {listed(avoid)}</p>
    </div>
  )
}

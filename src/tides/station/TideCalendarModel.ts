import { makeModel } from '../../base/model'
import { dateOnly, isSameDay } from '../../common/days'
import { dayInMonth, firstOfMonth, shiftMonth } from '../monthGrid'
import type { TideDetailModel } from './TideDetailModel'

type Page = Pick<TideDetailModel, 'now' | 'selectedDate' | 'calendarDay' | 'selectCalendarDay'>

/** Page and calendar go together: the page shows the tides of the day chosen here, where they can be had. */
export class TideCalendarModel {
  private chosenMonth?: Date

  constructor(private readonly page: Page) {
    makeModel<this, 'page'>(this, { page: false })
  }

  get today(): Date {
    return dateOnly(this.page.now)
  }

  get calendarSelectedDay(): Date {
    return this.page.calendarDay ?? this.page.selectedDate
  }

  get calendarMonth(): Date {
    return this.chosenMonth ?? firstOfMonth(this.calendarSelectedDay)
  }

  get isTodaySelected(): boolean {
    return isSameDay(this.calendarSelectedDay, this.today)
  }

  shiftMonth(months: number) {
    this.chosenMonth = shiftMonth(this.calendarMonth, months)
  }

  selectCalendarDay(day: Date) {
    this.page.selectCalendarDay(day)
  }

  /** Keeps the day of the month, as far as the month has it. */
  showMonth(month: Date) {
    this.chosenMonth = firstOfMonth(month)
    this.selectCalendarDay(dayInMonth(this.calendarSelectedDay, month))
  }

  backToToday() {
    this.chosenMonth = undefined
    this.selectCalendarDay(this.today)
  }
}

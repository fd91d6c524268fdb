import { makeModel } from '../../base/model'
import { dateOnly, isSameDay, presentTime } from '../../common/days'
import { dayInMonth, firstOfMonth, shiftMonth } from '../monthGrid'

/** Looking through the months changes no tides: the day chosen here is not the page's. */
export class TideCalendarModel {
  calendarSelectedDay = dateOnly(presentTime())
  calendarMonth = firstOfMonth(this.calendarSelectedDay)

  constructor() {
    makeModel(this)
  }

  get isTodaySelected(): boolean {
    return isSameDay(this.calendarSelectedDay, presentTime())
  }

  shiftMonth(months: number) {
    this.calendarMonth = shiftMonth(this.calendarMonth, months)
  }

  selectCalendarDay(day: Date) {
    this.calendarSelectedDay = day
  }

  /** Keeps the day of the month, as far as the month has it. */
  showMonth(month: Date) {
    this.calendarMonth = firstOfMonth(month)
    this.calendarSelectedDay = dayInMonth(this.calendarSelectedDay, month)
  }

  backToToday() {
    this.calendarSelectedDay = dateOnly(presentTime())
    this.calendarMonth = firstOfMonth(this.calendarSelectedDay)
  }
}

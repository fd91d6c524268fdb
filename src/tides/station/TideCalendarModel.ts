import { makeModel } from '../../base/model'
import { dateOnly, isSameDay } from '../../common/days'
import { dayInMonth, firstOfMonth, shiftMonth } from '../monthGrid'

/**
 * The calendar has a chosen day of its own: the page goes on showing the tides of its day. Until the user chooses one,
 * it is today, also when midnight has passed.
 */
export class TideCalendarModel {
  private chosenDay?: Date
  private chosenMonth?: Date

  constructor(private readonly page: { now: Date }) {
    makeModel<this, 'page'>(this, { page: false })
  }

  get today(): Date {
    return dateOnly(this.page.now)
  }

  get calendarSelectedDay(): Date {
    return this.chosenDay ?? this.today
  }

  get calendarMonth(): Date {
    return this.chosenMonth ?? firstOfMonth(this.today)
  }

  get isTodaySelected(): boolean {
    return isSameDay(this.calendarSelectedDay, this.today)
  }

  shiftMonth(months: number) {
    this.chosenMonth = shiftMonth(this.calendarMonth, months)
  }

  selectCalendarDay(day: Date) {
    this.chosenDay = isSameDay(day, this.today) ? undefined : day
  }

  /** Keeps the day of the month, as far as the month has it. */
  showMonth(month: Date) {
    this.chosenMonth = firstOfMonth(month)
    this.selectCalendarDay(dayInMonth(this.calendarSelectedDay, month))
  }

  backToToday() {
    this.chosenDay = undefined
    this.chosenMonth = undefined
  }
}

import { observableRef } from 'mobx'
import { addDays, dateOnly, isSameDay, presentTime } from '../../common/days'
import { makeModel } from '../../common/model'

/** Yesterday to five days ahead, as they were when the page opened. */
export class MoonModel {
  readonly days: Date[]
  selectedDay: Date

  constructor(now = presentTime()) {
    this.days = Array.from({ length: 7 }, (_, i) => addDays(now, i - 1))
    this.selectedDay = dateOnly(now)
    makeModel(this, { days: observableRef })
  }

  get selectedIndex(): number {
    return this.days.findIndex(day => isSameDay(day, this.selectedDay))
  }

  /** Days out of the seven change nothing. */
  selectDay(date: Date) {
    this.selectedDay = this.days.find(day => isSameDay(day, date)) ?? this.selectedDay
  }
}

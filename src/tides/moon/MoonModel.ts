import { observableRef } from 'mobx'
import { minuteMs } from '../../base/chinaTime'
import { makeModel } from '../../base/model'
import { dateOnly, isSameDay } from '../../common/days'
import type { PageLife } from '../../common/PageLife'
import { trueNow } from '../../net/serverClock'
import { daysAround } from '../daysAround'

export class MoonModel {
  days: Date[]
  selectedDay: Date
  private now = new Date(trueNow())

  constructor(life: PageLife) {
    this.days = daysAround(this.now)
    this.selectedDay = dateOnly(this.now)
    makeModel(this, { days: observableRef })
    life.every(minuteMs, this.lookAtClock)
    life.onShownAgain(this.lookAtClock)
  }

  get selectedIndex(): number {
    return this.days.findIndex(day => isSameDay(day, this.selectedDay))
  }

  /** The time of this day for which the page tells where the moon stands: now for today, midnight for others. */
  momentOf(day: Date): Date {
    return isSameDay(day, this.now) ? this.now : day
  }

  /** Days out of the seven change nothing. */
  selectDay(date: Date) {
    this.selectedDay = this.days.find(day => isSameDay(day, date)) ?? this.selectedDay
  }

  /** After midnight, a page that showed today or a day that is no longer offered goes on with the new day. */
  private lookAtClock() {
    const before = this.now
    this.now = new Date(trueNow())
    if (isSameDay(before, this.now)) return
    this.days = daysAround(this.now)
    if (isSameDay(before, this.selectedDay) || this.selectedIndex < 0) this.selectDay(this.now)
  }
}

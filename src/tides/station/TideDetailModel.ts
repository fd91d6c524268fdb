import { observableRef, reaction } from 'mobx'
import { dayOf, halfHourOf, hourMs, hourOf, minuteMs } from '../../base/chinaTime'
import { makeModel } from '../../base/model'
import { clamp, nearestIndex } from '../../base/numbers'
import { SmoothLine } from '../../common/charts/SmoothLine'
import {
  addDays,
  calendarDate,
  clockText,
  dateOnly,
  dayFromKey,
  formatDay,
  isSameDay,
} from '../../common/days'
import { hourText } from '../../common/hourWindow'
import { LoadState } from '../../common/loading/LoadState'
import type { PageLife } from '../../common/PageLife'
import { showToast } from '../../common/popups/toast'
import { latestDangers } from '../../location/latestDangers'
import { trueNow } from '../../net/serverClock'
import { seenFrom } from '../../shared/sky/judgement'
import { userSettings } from '../../store/userSettings'
import { daysAround } from '../daysAround'
import { lunarDateText } from '../lunarCalendar'
import { type TideRange, tideRangeOn } from '../tideRange'
import { TideCourse } from './TideCourse'
import type { TideDays } from './tideDays'
import { type TideDetail, type TideHour, tidesUnder } from './tideDetail'
import { spotAssessmentText } from './tideReadings'

export interface DayHour extends TideHour {
  hour: number
}

const indexAt = (hours: DayHour[], hour: number) =>
  nearestIndex(
    hours.map(each => each.hour),
    hour,
  )

/** So many hours stand in the table until the user opens it. */
export const firstRows = 5

/** Milliseconds before a page without any data closes. The message stays. */
const farewell = 300

/** One tide station, day by day. Hours are those since the day began, heights metres. */
export class TideDetailModel {
  now = new Date(trueNow())
  /** Of the chosen day ("yyyy-MM-dd"). */
  readonly tide: LoadState<TideDetail, string>
  /** Until the server names the days that it offers. */
  availableDays = daysAround(this.now)
  /** Sky codes by day ("yyyy-MM-dd"). */
  skyconByDay = new Map<string, string>()
  hourlyExpanded = false
  /** What the calendar has chosen. It is shown once its tides are there, which may be never. */
  calendarDay?: Date
  /** The hour that a finger has just picked; else the present moment is shown. */
  private pickedHour?: number
  private pickTimer?: ReturnType<typeof setTimeout>
  private prepared?: string
  /** The last day that could be shown. */
  private shownDay?: string
  private hasOneTideADay?: boolean

  constructor(
    private readonly life: PageLife,
    stationNo: string,
    private readonly givenName: string | undefined,
    private readonly days: TideDays,
  ) {
    const known = stationNo.trim() !== ''
    this.tide = new LoadState(life, days.load, {
      subject: known ? dayOf(this.now) : undefined,
      known: days.known,
    })
    makeModel<this, 'givenName' | 'prepared' | 'pickTimer'>(this, {
      availableDays: observableRef,
      givenName: false,
      prepared: false,
      pickTimer: false,
    })
    life.onEnd(reaction(() => this.tide.value, this.learn, { fireImmediately: true }))
    life.onEnd(reaction(() => this.tide.status === 'failed', this.giveWay))
    life.every(minuteMs, this.lookAtClock)
    life.onShownAgain(this.showPresent)
    life.onEnd(() => clearTimeout(this.pickTimer))
    if (!known) this.leave('站点信息异常，请重试')
  }

  get title(): string {
    return this.detail?.stationName ?? this.givenName ?? '潮汐详情'
  }

  /** With the dangers that were told last, and without the hours that they close. Missing while it loads. */
  get detail(): TideDetail | undefined {
    const { value: told, loadedAt } = this.tide
    if (!told) return undefined
    const day = dayOf(this.selectedDate)
    const from = this.isToday ? this.now : this.selectedDate
    const dangers = told.position
      ? latestDangers.at(told.position, told, loadedAt, from)
      : seenFrom(told.ground, told.dangers ?? told.reckoned)
    return tidesUnder(dangers, day, told)
  }

  get selectedDate(): Date {
    return dayFromKey(this.tide.subject ?? '') ?? dateOnly(this.now)
  }

  get isToday(): boolean {
    return isSameDay(this.selectedDate, this.now)
  }

  /** "5月29日"; another year is named, too. */
  get dayText(): string {
    const isThisYear = calendarDate(this.selectedDate).year === calendarDate(this.now).year
    return formatDay(this.selectedDate, isThisYear ? 'M月d日' : 'yyyy年M月d日')
  }

  get lunarText(): string {
    return lunarDateText(this.selectedDate)
  }

  /** Of any day; unknown until the first answer tells how the port's tides come. */
  tideRangeOn(day: Date): TideRange {
    return this.hasOneTideADay === undefined ? '--' : tideRangeOn(day, this.hasOneTideADay)
  }

  get course(): TideCourse | undefined {
    return this.detail && new TideCourse(this.detail, this.selectedDate)
  }

  /** Of this day only: the midnight at its end belongs to the next, though the curve reaches it. */
  get hours(): DayHour[] {
    return this.hoursToMidnight.filter(({ hour }) => hour < 24)
  }

  private get hoursToMidnight(): DayHour[] {
    const midnight = this.selectedDate.getTime()
    return (this.detail?.hours ?? [])
      .map((each, i) => ({
        ...each,
        hour: each.time ? (each.time.getTime() - midnight) / hourMs : i,
      }))
      .filter(({ hour }) => hour >= 0 && hour <= 24)
      .filter(({ hour }, i, all) => i === 0 || hour > all[i - 1]!.hour)
  }

  /** Of the current, in m/s, over the hours since the day began. */
  get speeds(): SmoothLine {
    const known = this.hoursToMidnight.flatMap(({ hour, speed }) =>
      speed === undefined ? [] : { x: hour, y: speed },
    )
    return new SmoothLine(known)
  }

  /** The hour that header and curve show: the picked one, else now, or noon on other days. */
  get shownHour(): number {
    return this.pickedHour ?? (this.isToday ? hourOf(this.now) : 12)
  }

  get shownTime(): string {
    return this.detail ? hourText(this.shownHour) : clockText(undefined)
  }

  /** Those of the hourly table: until the user opens it, today's begin at the present one. */
  get rows(): DayHour[] {
    const { hours } = this
    if (this.hourlyExpanded) return hours
    const present = this.isToday ? hours.findLastIndex(({ hour }) => hour <= hourOf(this.now)) : 0
    const first = clamp(present, 0, Math.max(0, hours.length - firstRows))
    return hours.slice(first, first + firstRows)
  }

  /** Of the hourly table, which need not be drawn anew while a finger runs over hours that it doesn't show. */
  get highlightedRow(): number | undefined {
    const shown = this.rows.indexOf(this.hours[indexAt(this.hours, this.shownHour)]!)
    return shown === -1 ? undefined : shown
  }

  /** Whose conditions are shown: from half past eleven at night, those of midnight. */
  get selectedHour(): TideHour | undefined {
    return this.hoursToMidnight[indexAt(this.hoursToMidnight, this.shownHour)]
  }

  get shownHeight(): number | undefined {
    return this.heightAt(this.shownHour)
  }

  /** m/s */
  get shownSpeed(): number | undefined {
    return this.speeds.at(this.shownHour)
  }

  /**
   * What the water is compared with: where it stood an hour ago, or at its last turn if that was later. So it never
   * is lower while it rises.
   */
  get comparedWith(): { hour: number; name: string } {
    const hourAgo = this.shownHour - 1
    const turn = this.course?.turns.findLast(({ hour }) => hour <= this.shownHour)
    if (!turn || turn.hour < hourAgo) return { hour: hourAgo, name: '1小时前' }
    return { hour: turn.hour, name: turn.isHigh ? '满潮' : '干潮' }
  }

  /** How much it rose since; missing where the hour before belongs to another day. */
  get heightChange(): number | undefined {
    const [before, now] = [this.heightAt(this.comparedWith.hour), this.shownHeight]
    return before === undefined || now === undefined ? undefined : now - before
  }

  get isPast(): boolean {
    return !this.isToday && this.selectedDate < this.now
  }

  /** How many hours of the day are over; missing before it begins. */
  get presentHour(): number | undefined {
    if (this.isToday) return hourOf(this.now)
    return this.isPast ? 24 : undefined
  }

  get assessment(): string {
    if (this.isPast) return '这一天已过，潮汐和天气供回看。'
    const { course, detail, presentHour: hour } = this
    const present =
      hour === undefined ? {} : { hour, rising: course?.isRising(hour), height: this.heightAt(hour) }
    return spotAssessmentText(detail, present, userSettings.current.lengthUnit)
  }

  heightAt(hour: number): number | undefined {
    return this.course?.heightAt(hour)
  }

  selectDay(day: Date) {
    this.hourlyExpanded = false
    this.calendarDay = undefined
    this.showPresent()
    void this.tide.turnTo(dayOf(day))
  }

  selectCalendarDay(day: Date) {
    this.showPresent()
    this.calendarDay = day
    void this.tide.moveTo(dayOf(day))
  }

  /** Picks the full hour that is nearest, for a minute. */
  pickHour(hour: number) {
    this.pickedHour = this.hours[indexAt(this.hours, hour)]?.hour
    clearTimeout(this.pickTimer)
    this.pickTimer = setTimeout(this.showPresent, minuteMs)
  }

  /** Whoever looks again reads the big figure as that of now. */
  showPresent() {
    this.pickedHour = undefined
    this.lookAtClock()
  }

  toggleHourly() {
    this.hourlyExpanded = !this.hourlyExpanded
  }

  /** When midnight passes, a page that showed today goes on with the new day. The sea stays, its weather changes. */
  lookAtClock() {
    const { now, isToday } = this
    this.now = new Date(trueNow())
    if (isSameDay(now, this.now)) {
      if (halfHourOf(now) !== halfHourOf(this.now)) void this.tide.renew()
      return
    }
    this.availableDays = daysAround(this.now)
    if (isToday) this.selectDay(this.now)
  }

  /**
   * The sea is known for long ahead, so the coming week lies ready for whoever is out there without a network; of
   * tomorrow also the weather, as it is foretold today. A glance at the page is enough: it goes on when that is closed.
   */
  private async prepare(today: string) {
    if (this.prepared === today) return
    this.prepared = today
    const { signal } = new AbortController()
    try {
      for (let ahead = 1; ahead <= 6; ahead++) {
        const day = dayOf(addDays(this.now, ahead))
        const kept = await this.days.known(day)
        const isEnough = kept && (ahead > 1 || dayOf(kept.time) === today)
        if (!isEnough) await this.days.load(signal, day)
      }
    } catch {
      this.prepared = undefined
    }
  }

  private learn(detail: TideDetail | undefined) {
    if (!detail) return
    this.shownDay = this.tide.subject
    this.hasOneTideADay = detail.hasOneTideADay
    const { skycon } = detail.dayWeather
    for (const { date, value } of skycon) if (value) this.skyconByDay.set(date.slice(0, 10), value)
    const offered = [...new Set(skycon.map(({ date }) => date.slice(0, 10)))].sort()
    const days = offered.flatMap(each => dayFromKey(each) ?? [])
    if (this.isToday && !this.tide.since) void this.prepare(dayOf(this.now))
    // An answer of last week names last week's days.
    if (!this.tide.since && days.length > 0) this.availableDays = days
  }

  /** When a day can't be loaded, the page goes back to the one that it showed before. */
  private giveWay(failed: boolean) {
    if (!failed) return
    const message = '请求失败，且未命中离线潮汐包'
    if (this.shownDay === undefined || this.shownDay === this.tide.subject) return this.leave(message)
    showToast(message)
    void this.tide.turnTo(this.shownDay)
  }

  private leave(message: string) {
    showToast(message)
    this.life.after(farewell, () => this.life.close())
  }
}

import { observableRef } from 'mobx'
import { dayOf, hourMs } from '../../common/chinaTime'
import { addDays, dateOnly, dayFromKey, isSameDay } from '../../common/days'
import { errorText } from '../../common/loading/LoadState'
import { Latest } from '../../common/loading/latest'
import { makeModel } from '../../common/model'
import { clamp } from '../../common/numbers'
import { showToast } from '../../common/overlays/toast'
import type { PageLife } from '../../navigation/PageLife'
import { lunarDateText, type TideRange, tideRangeOfDate } from '../lunarCalendar'
import type { TideDay, TideDays } from './tideDays'
import type { TideDetail, TideHour } from './tideDetail'
import { extremeRows, heightChange, heightMetres, nearestHour, spotAssessmentText } from './tideReadings'

/** Time to read the message before an empty page closes. */
const farewell = 300

/** One tide station, day by day. What is shown belongs to `shownDate`, also while another day is on its way. */
export class TideDetailModel {
  now = new Date()
  /** The day that the user chose. */
  selectedDate = dateOnly(this.now)
  shownDate = this.selectedDate
  availableDays = Array.from({ length: 7 }, (_, i) => addDays(this.now, i - 1))
  detail?: TideDetail
  /** Sky codes by day ("yyyy-MM-dd"). */
  skyconByDay = new Map<string, string>()
  hourlyExpanded = false
  /** The hour that a finger picked; until then the present hour is shown. */
  private pickedIndex?: number
  private readonly latest: Latest

  constructor(
    private readonly life: PageLife,
    readonly stationNo: string,
    private readonly givenName: string | undefined,
    private readonly days: TideDays,
  ) {
    this.latest = new Latest(life)
    makeModel<this, 'life' | 'days' | 'latest' | 'givenName'>(this, {
      detail: observableRef,
      life: false,
      days: false,
      latest: false,
      givenName: false,
    })
    life.every(60_000, () => this.lookAtClock())
    if (stationNo.trim() === '') this.leave('站点信息异常，请重试')
    else void this.load()
  }

  get title(): string {
    return this.detail?.stationName ?? this.givenName ?? '潮汐详情'
  }

  get hours(): TideHour[] {
    return this.detail?.hours ?? []
  }

  get isToday(): boolean {
    return isSameDay(this.shownDate, this.now)
  }

  get lunarText(): string {
    return lunarDateText(this.shownDate)
  }

  get tideRange(): TideRange {
    return tideRangeOfDate(this.shownDate)
  }

  /** The present hour; noon on other days. */
  get nearestIndex(): number {
    const noon = new Date(this.shownDate.getTime() + 12 * hourMs)
    return nearestHour(this.hours, this.isToday ? this.now : noon)
  }

  /** What header, conditions and the highlighted row speak of. */
  get selectedIndex(): number {
    return clamp(this.pickedIndex ?? this.nearestIndex, 0, this.hours.length - 1)
  }

  get selectedHour(): TideHour | undefined {
    return this.hours[this.selectedIndex]
  }

  get currentHeightMetres(): number | undefined {
    return heightMetres(this.selectedHour)
  }

  get heightChangeMetres(): number | undefined {
    return heightChange(this.hours, this.selectedIndex)
  }

  get extremeRows() {
    return this.detail ? extremeRows(this.detail) : []
  }

  get assessment(): string {
    return spotAssessmentText(this.detail, this.isToday ? this.nearestIndex : undefined)
  }

  selectDay(day: Date) {
    this.selectedDate = day
    this.hourlyExpanded = false
    void this.load()
  }

  selectHour(index: number) {
    this.pickedIndex = index
  }

  toggleHourly() {
    this.hourlyExpanded = !this.hourlyExpanded
  }

  lookAtClock() {
    this.now = new Date()
  }

  private load(): Promise<void> {
    const day = this.selectedDate
    return this.latest.run(
      signal => this.days(this.stationNo, dayOf(day), signal),
      answer => this.show(day, answer),
      error => this.keepShown(errorText(error)),
    )
  }

  private show(day: Date, { detail, stored }: TideDay) {
    this.detail = detail
    this.shownDate = day
    this.pickedIndex = undefined
    this.lookAtClock()
    const { skycon } = detail.dayWeather
    for (const { date, value } of skycon) if (value) this.skyconByDay.set(date.slice(0, 10), value)
    const offered = [...new Set(skycon.map(({ date }) => date.slice(0, 10)))].sort()
    const days = offered.flatMap(each => dayFromKey(each) ?? [])
    // An answer of last week names last week's days.
    if (!stored && days.length > 0) this.availableDays = days
  }

  private keepShown(message: string) {
    if (!this.detail) this.leave(message)
    else showToast(message)
    this.selectedDate = this.shownDate
  }

  private leave(message: string) {
    showToast(message)
    this.life.after(farewell, () => this.life.close())
  }
}

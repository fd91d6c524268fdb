import { type Lunar, Solar } from 'lunar-typescript'
import { calendarDate } from '../common/days'

interface LunarDaySummary {
  /** "初五"; the month's name, such as "闰四月", on its first day; empty when the date cannot be converted. */
  dayText: string
  /** Empty on most days. */
  solarTerm: string
  festivals: string[]
  suitable: string[]
  avoid: string[]
}

/** The calendar covers far more than a life; only an invalid date has no lunar day. */
function lunarDateOf(date: Date): Lunar | undefined {
  if (Number.isNaN(date.getTime())) return undefined
  const { year, month, day } = calendarDate(date)
  return Solar.fromYmd(year, month + 1, day).getLunar()
}

/** 1 to 30; missing when the date cannot be converted. */
export const lunarDayOf = (date: Date): number | undefined => lunarDateOf(date)?.getDay()

/** "农历闰四月初五"; empty when the date cannot be converted. */
export function lunarDateText(date: Date): string {
  const lunar = lunarDateOf(date)
  return lunar ? `农历${lunar.getMonthInChinese()}月${lunar.getDayInChinese()}` : ''
}

/** Days since the first of the lunar month. */
export function moonAgeOf(date: Date): number {
  return (lunarDayOf(date) ?? 1) - 1
}

export function lunarDaySummaryOf(date: Date): LunarDaySummary {
  const lunar = lunarDateOf(date)
  if (!lunar) {
    return { dayText: '', solarTerm: '', festivals: [], suitable: [], avoid: [] }
  }
  const day = lunar.getDay()
  return {
    dayText: day === 1 ? `${lunar.getMonthInChinese()}月` : lunar.getDayInChinese(),
    solarTerm: lunar.getJieQi(),
    festivals: festivalsOf(lunar),
    suitable: lunar.getDayYi().map(simplified),
    avoid: lunar.getDayJi().map(simplified),
  }
}

/** The calendar package writes one of them half in the old characters. */
const simplified = (custom: string) => custom.replace('馀', '余')

function festivalsOf(lunar: Lunar): string[] {
  const solar = lunar.getSolar()
  const names = [
    ...solar.getFestivals(),
    ...solar.getOtherFestivals(),
    ...lunar.getFestivals(),
    ...lunar.getOtherFestivals(),
  ]
  return [...new Set(names.map(name => name.trim()))].filter(name => name !== '')
}

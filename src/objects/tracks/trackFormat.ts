/*
 * Turns a track's raw numbers into what people read: lengths, durations, stays, pace, speed and
 * times. Lengths, pace and speed come as an `Amount`, value apart from unit, the rest as finished
 * text. Both clock forms split their time in `clockOf`.
 */
import { minuteMs } from '../../base/chinaTime'
import { withYear } from '../../common/days'
import { dash, formatDate, twoDigits } from '../../common/format'
import { type Amount, amountOf, amountText } from '../../common/units'

/**
 * The unit is chosen before rounding, so 999.6 still counts as metres and reads "1000 m".
 */
export const distanceOf = (metres: number): Amount =>
  metres < 1000 ? amountOf(metres, 0, 'm') : amountOf(metres / 1000, 2, 'km')

/** "850 m", "12.34 km" */
export const formatDistance = (metres: number) => amountText(distanceOf(metres))

/** "00:12:34"; a hundred hours have three digits. */
export function formatDuration(milliseconds: number): string {
  const { hours, minutes, seconds } = clockOf(milliseconds)
  return [hours, minutes, seconds].map(twoDigits).join(':')
}

/** "12:34", and the hours before them from the first one on. */
export function formatElapsed(milliseconds: number): string {
  const { hours, minutes, seconds } = clockOf(milliseconds)
  return [...(hours > 0 ? [hours] : []), minutes, seconds].map(twoDigits).join(':')
}

function clockOf(milliseconds: number) {
  // Part seconds are cut off, not rounded, and a negative time counts as 0.
  const seconds = Math.max(0, Math.floor(milliseconds / 1000))
  return { hours: Math.floor(seconds / 3600), minutes: Math.floor(seconds / 60) % 60, seconds: seconds % 60 }
}

/** "45分钟", "1.5小时" */
export function formatStay(milliseconds: number): string {
  const minutes = Math.round(milliseconds / minuteMs)
  // `Number` drops a trailing zero: 120 minutes give "2小时", not "2.0小时".
  return minutes < 60 ? `${minutes}分钟` : `${Number((minutes / 60).toFixed(1))}小时`
}

/** Minutes and seconds for a kilometre: "03:20 /km". Whoever stands has none. */
export function paceOf(metresPerSecond: number): Amount {
  // Put as a negation so that NaN, too, ends here.
  if (!(metresPerSecond > 0.2 && metresPerSecond < Infinity)) return { value: `${dash}/km` }
  // Rounded before it is split, so the seconds never read 60: 4.17 m/s gives 239.8, then 240, then
  // "04:00".
  const seconds = Math.round(1000 / metresPerSecond)
  return { value: `${twoDigits(Math.floor(seconds / 60))}:${twoDigits(seconds % 60)}`, unit: '/km' }
}

/** "18.0 km/h" */
export const speedOf = (metresPerSecond: number): Amount =>
  amountOf(metresPerSecond > 0 && metresPerSecond < Infinity ? metresPerSecond * 3.6 : undefined, 1, 'km/h')

/** "03-07 09:05", by the phone's clock. */
export const formatTrackTime = (time: number) =>
  formatDate(new Date(time), withYear(new Date(time), 'MM-dd HH:mm'))

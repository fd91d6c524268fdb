import { dash, formatDate, twoDigits } from '../common/format'

/** "850 m", "12.34 km" */
export const formatDistance = (metres: number) =>
  metres < 1000 ? `${metres.toFixed(0)} m` : `${(metres / 1000).toFixed(2)} km`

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
  const seconds = Math.max(0, Math.floor(milliseconds / 1000))
  return { hours: Math.floor(seconds / 3600), minutes: Math.floor(seconds / 60) % 60, seconds: seconds % 60 }
}

/** Minutes and seconds for a kilometre: "03:20 /km". Whoever stands has none. */
export function formatPace(metresPerSecond: number): string {
  if (!(metresPerSecond > 0.2 && metresPerSecond < Infinity)) return `${dash}/km`
  const seconds = Math.round(1000 / metresPerSecond)
  return `${twoDigits(Math.floor(seconds / 60))}:${twoDigits(seconds % 60)} /km`
}

/** "18.0 km/h" */
export const formatSpeed = (metresPerSecond: number) =>
  metresPerSecond > 0 && metresPerSecond < Infinity ? `${(metresPerSecond * 3.6).toFixed(1)} km/h` : dash

/** "03-07 09:05", by the phone's clock. */
export const formatTrackTime = (time: number) => formatDate(new Date(time), 'MM-dd HH:mm')

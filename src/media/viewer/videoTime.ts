import { twoDigits } from '../../common/format'

/** "02:05", and with its hours from the first one on. */
export function videoTime(seconds: number): string {
  const two = (part: number) => twoDigits(Math.floor(part))
  const clock = `${two((seconds / 60) % 60)}:${two(seconds % 60)}`
  return seconds < 3600 ? clock : `${Math.floor(seconds / 3600)}:${clock}`
}

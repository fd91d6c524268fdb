/** "02:05", and with its hours from the first one on. */
export function videoTime(seconds: number): string {
  const two = (part: number) => String(Math.floor(part)).padStart(2, '0')
  const clock = `${two((seconds / 60) % 60)}:${two(seconds % 60)}`
  return seconds < 3600 ? clock : `${Math.floor(seconds / 3600)}:${clock}`
}

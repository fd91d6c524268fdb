/** The light of a sky as a faint colour behind the present weather. */
export function skyMood(skycon: string): string {
  if (skycon.endsWith('_NIGHT')) return '#dde1f6'
  if (/RAIN|SHOWER|HAIL|SLEET/.test(skycon)) return '#d3e5fa'
  if (/SNOW/.test(skycon)) return '#dff1fb'
  if (/HAZE|DUST|SAND/.test(skycon)) return '#f3e6d2'
  return skycon === 'CLEAR_DAY' ? '#ffefc9' : '#dfe9f4'
}

/** A pale background colour for the card of the present weather, by its sky code. */
export function skyMood(skycon: string): string {
  if (skycon.endsWith('_NIGHT')) return '#dde1f6'
  if (/RAIN|SHOWER|HAIL|SLEET/.test(skycon)) return '#d3e5fa'
  if (/SNOW/.test(skycon)) return '#dff1fb'
  if (/HAZE|DUST|SAND/.test(skycon)) return '#f3e6d2'
  return skycon === 'CLEAR_DAY' ? '#ffefc9' : '#dfe9f4'
}

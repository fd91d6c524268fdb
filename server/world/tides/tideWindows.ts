import { hourOf } from '../../../src/base/chinaTime'
import type { SunTimes } from '../../../src/common/sky/sun'
import type { TurningPoint } from './tidePredictions'

/** Whole hours of the day, both included. */
export interface HourWindow {
  start: number
  end: number
}

/** The flats lie bare round a low water; nobody should walk there in the dark. */
export function foragingHours(turns: TurningPoint[], { sunrise, sunset }: SunTimes): HourWindow[] {
  if (!sunrise || !sunset) return []
  const [dawn, dusk] = [Math.ceil(hourOf(sunrise)), Math.floor(hourOf(sunset))]
  const lows = turns.filter(turn => !turn.high).map(turn => hourOf(turn.time))
  return joined(
    lows.map(low => ({
      start: Math.max(dawn, Math.round(low - 2)),
      end: Math.min(dusk, Math.round(low + 1)),
    })),
  )
}

/** In the day's order; windows that touch become one. */
function joined(windows: HourWindow[]): HourWindow[] {
  const result: HourWindow[] = []
  for (const window of windows.filter(({ start, end }) => start < end).sort((a, b) => a.start - b.start)) {
    const last = result.at(-1)
    if (last && window.start <= last.end) last.end = Math.max(last.end, window.end)
    else result.push({ ...window })
  }
  return result
}

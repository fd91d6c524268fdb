import { clockOf, dayOf, hourMs, hourOf, midnightOf } from '../../../src/base/chinaTime'
import { dangerTexts } from '../../../src/common/sky/danger'
import { type Stretch, stretchesBetween } from '../../../src/common/sky/judgement'
import type { SunTimes } from '../../../src/common/sky/sun'
import type { TurningPoint } from './tidePredictions'

/** Whole hours of the day, both included. */
export interface HourWindow {
  start: number
  end: number
}

export interface Foraging {
  windows: HourWindow[]
  /** Why there are none. */
  whyNot?: string
}

interface ShoreDay {
  turns: readonly TurningPoint[]
  /** Metres */
  month: { lowest: number; highest: number }
  sun: SunTimes
  dangers: readonly Stretch[]
}

const longest = 2

/** Hours of daylight that are left to whoever turns back. */
const wayBack = 0.5

/** Of all that the water does in a month: the flats lie bare only when it falls this far. */
const lowPart = 0.25

/**
 * Families go by these hours. Each window ends with the low water at the latest, as the sea then comes in behind
 * whoever is still out there; and nobody should be there in the dark, in a thunderstorm or without sight of the shore.
 */
export function foragingHours({ turns, month, sun, dangers }: ShoreDay): Foraging {
  const { sunrise, sunset } = sun
  const bareBelow = month.lowest + lowPart * (month.highest - month.lowest)
  const bare = turns.filter(({ high, height }) => !high && height <= bareBelow)
  if (bare.length === 0) return { windows: [], whyNot: '干潮时水位仍高，滩涂不露出' }
  const lows = bare.flatMap(({ time }) => {
    if (!sunrise || !sunset) return []
    const low = Math.floor(hourOf(time))
    const start = Math.max(Math.ceil(hourOf(sunrise)), low - longest)
    const end = Math.min(low, Math.floor(hourOf(sunset) - wayBack))
    const at = (hour: number) => new Date(midnightOf(dayOf(time)) + hour * hourMs)
    // The way back takes its time, too.
    const [threat] = stretchesBetween(dangers, at(start), at(end + 1))
    return start < end ? { time, window: { start, end }, threat } : []
  })
  if (lows.length === 0) return { windows: [], whyNot: '滩涂只在天黑时露出' }
  const windows = lows.flatMap(({ window, threat }) => (threat ? [] : window))
  if (windows.length > 0) return { windows }
  // Who reads it in the evening must see that it means the morning.
  const reasons = lows.flatMap(({ time, threat }) => {
    const latest = threat?.dangers.findLast(({ from }) => from <= time) ?? threat?.dangers[0]
    return `${clockOf(time)}干潮前后${latest ? dangerTexts[latest.danger] : '天气未知'}`
  })
  return { windows, whyNot: reasons.join('；') }
}

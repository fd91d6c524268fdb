import { hourOf } from '../../../src/base/chinaTime'
import type { SunTimes } from '../../../src/common/sky/sun'
import type { SkyHour } from '../sky/sky'
import type { TurningPoint } from './tidePredictions'

/** Whole hours of the day, both included. */
export interface HourWindow {
  start: number
  end: number
}

interface ShoreDay {
  turns: readonly TurningPoint[]
  /** Centimetres */
  month: { lowest: number; highest: number }
  sun: SunTimes
  /** 24 of them, from 00:00. */
  hours: readonly Pick<SkyHour, 'danger'>[]
}

const longest = 2

/** Of all that the water does in a month: the flats lie bare only when it falls this far. */
const lowPart = 0.25

/**
 * Families go by these hours. Each window ends with the low water, as the sea then comes in behind whoever is still
 * out there; and nobody should be there in the dark, in a thunderstorm or without sight of the shore.
 */
export function foragingHours({ turns, month, sun, hours }: ShoreDay): HourWindow[] {
  const { sunrise, sunset } = sun
  if (!sunrise || !sunset) return []
  const bareBelow = month.lowest + lowPart * (month.highest - month.lowest)
  return turns
    .filter(({ high, height }) => !high && height <= bareBelow)
    .map(({ time }) => {
      const end = Math.floor(hourOf(time))
      return { start: Math.max(Math.ceil(hourOf(sunrise)), end - longest), end }
    })
    .filter(({ start, end }) => start < end && end <= hourOf(sunset))
    .filter(({ start, end }) => hours.slice(start, end + 1).every(({ danger }) => !danger))
}

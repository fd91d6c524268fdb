import { dayMs, hourMs } from '../../../src/base/chinaTime'
import type { SkyPlace } from '../sky/climate'
import { skyAt } from '../sky/sampleSky'

/** Stations measure at 0:00, 4:00 … of China's clock, which is also every fourth hour of UTC. */
export const measuringMs = 4 * hourMs

/** Millimetres by place and period of four hours. What has fallen does not change. */
const fallen = new Map<string, Map<number, number>>()

function rainOfPeriod(place: SkyPlace, period: number): number {
  const key = `${place.lat},${place.lng}`
  const known = fallen.get(key) ?? new Map<number, number>()
  fallen.set(key, known)
  const before = known.get(period)
  if (before !== undefined) return before
  const rain = [1, 3]
    .map(hour => skyAt(place, new Date(period * measuringMs + hour * hourMs)).precipitation * 2)
    .reduce((sum, each) => sum + each)
  known.set(period, rain)
  return rain
}

/** How water comes and goes after rain, in days. */
export interface Course {
  /** The longer, the later it comes. */
  rise: number
  fall: number
}

/** The millimetres of rain that still are on their way past a place. */
export function runoff(over: SkyPlace, time: number, { rise, fall }: Course): number {
  const last = Math.floor(time / measuringMs) - 1
  const periods = Math.ceil((4 * fall * dayMs) / measuringMs)
  let total = 0
  for (let i = 0; i < periods; i++) {
    const age = ((i + 0.5) * measuringMs) / dayMs
    total += rainOfPeriod(over, last - i) * (1 - Math.exp(-age / rise)) * Math.exp(-age / fall)
  }
  return total
}

import { dayMs, dayOf, hourMs, hourOf, midnightOf } from '../../../src/base/chinaTime'
import type { FishingMethod, Species } from '../fish/species'
import { isClosed } from '../geography/banZones'
import type { Sky } from '../sky/Sky'
import { type BiteHour, biteDay, highWaters } from './biteIndex'
import { type GoldenWindow, goldenWindows, isAhead } from './goldenWindows'

export interface Outing {
  sky: Sky
  /** Of China, yyyy-MM-dd. */
  day: string
  species: Species
  method: FishingMethod
  /** Missing when all of the day is spoken of. */
  now?: Date
  /** To which somebody may go who asks away from any water. */
  riverNearby?: { name: string; isInFlood: boolean }
}

export interface BiteSituation extends Outing {
  /** 24 of them, from 00:00. */
  hours: readonly BiteHour[]
  /** Nobody may fish there from the next day on. */
  closesTomorrow: boolean
  /** Of the whole day, best first. */
  windows: readonly GoldenWindow[]
  /** Those that are still to come. */
  ahead: readonly GoldenWindow[]
  /** For sea fish alone. */
  highWaters: readonly Date[]
  /** Reckoned once for all moments of the day that are spoken of; missing when its weather isn't known. */
  tomorrow: () => BiteSituation | undefined
}

/**
 * How one species bites at one place on one day, nothing when the weather isn't known. Spots, tide stations, reports and
 * the fishing index all take their hours from here, so that none of them contradicts another. Whether fishing is allowed
 * there has to be asked first.
 */
export function biteSituation(outing: Outing): BiteSituation | undefined {
  const { sky, day, species, method } = outing
  const hours = biteDay(sky, day, species)
  if (!hours) return undefined
  let next: BiteSituation | undefined
  const wholeDay = {
    ...outing,
    hours,
    closesTomorrow: isClosed(sky.place, dayAfter(day)),
    windows: goldenWindows(hours),
    highWaters: species.sea ? highWaters(sky.place, day) : [],
    tomorrow: () => (next ??= biteSituation({ sky, day: dayAfter(day), species, method })),
  }
  return seenAt(wholeDay, outing.now)
}

/** As it is at that moment of its day. */
export const seenAt = (wholeDay: Omit<BiteSituation, 'ahead'>, now?: Date): BiteSituation => ({
  ...wholeDay,
  now,
  ahead: wholeDay.windows.filter(window => isAhead(window, presentHour({ now }))),
})

export const dayAfter = (day: string) => dayOf(midnightOf(day) + dayMs)

/** -1 before the day begins. */
export const presentHour = ({ now }: Pick<Outing, 'now'>) => (now ? Math.floor(hourOf(now)) : -1)

/** Whether somebody may set out now. */
export const isSafeNow = ({ sky, now }: Pick<Outing, 'sky' | 'now'>) =>
  now === undefined || sky.isSafe(now, new Date(now.getTime() + hourMs))

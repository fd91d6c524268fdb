import { dayOf, hourMs, midnightOf, nearestHour } from '../../../src/base/chinaTime'
import type { Wgs84 } from '../../../src/base/coordinates'
import { greatest, meanOf, rounded } from '../../../src/base/numbers'
import type { Air } from '../../../src/shared/sky/air'
import type { Danger, Ground, Site } from '../../../src/shared/sky/danger'
import {
  dangersWithin,
  isOpen,
  judge,
  judgedAhead,
  type Stretch,
  seenFrom,
  writeDangers,
} from '../../../src/shared/sky/judgement'
import { leastPause } from '../../../src/shared/sky/pauses'
import { computeSunTimes, type SunTimes } from '../../../src/shared/sky/sun'
import type { Skycon } from '../../../src/shared/sky/words'
import { nearestSea } from '../geography/openSea'
import { type Ice, iceOn } from './ice'
import { prevailingSky } from './skyCode'

/** Without these an hour isn't known at all. */
type Core =
  | 'temperature'
  | 'apparentTemperature'
  | 'humidity'
  | 'pressure'
  | 'windSpeed'
  | 'windDirection'
  | 'precipitation'
  | 'cloud'

/** The air at a place at a full hour, which holds for half an hour before and after it. */
export interface SkyHour extends Omit<Air, Core>, Required<Pick<Air, Core>> {
  time: Date
  skycon: Skycon
  /** Ultraviolet index, 0 at night. */
  uv?: number
  /** Air quality index of the USA, where that of China isn't known. */
  usAqi?: number
  /** °C */
  waterTemperature: number
  /** Metres that waves are high. */
  waves?: number
}

/** A calendar day of China at a place. */
export interface SkyDay extends SunTimes {
  /** yyyy-MM-dd */
  day: string
  /** °C */
  lowest: number
  highest: number
  mean: number
  /** 0..1, of the likeliest hour; missing when nobody tells. */
  chanceOfRain?: number
  skycon: Skycon
  /** 24 of them, from 00:00. */
  hours: SkyHour[]
}

/** What is known of a place beside its air. */
export interface Setting extends Site {
  /** It lies at one, whose gauge was read last at this time, if it has any. */
  river?: { readAt?: number }
}

/** What a source tells of the air at a place. */
export interface Foretold {
  hourAt(fullHour: Date): SkyHour | undefined
  /** °C of days that are too long ago for the rest. */
  temperatureAt?(fullHour: Date): number | undefined
  /** Whether its waves are those of the sea. */
  knowsWaves?: boolean
  /** The source has been silent for hours since: this still warns, but recommends nothing any more. */
  isOld?: boolean
}

/** Without more hours on end nobody can say what a day is like. */
const longestGap = 3

/**
 * An hour of which nothing is told is as the nearest one.
 * @param start of the first of them
 * @param most how many hours away that is; if it is farther, there is nothing to be said
 */
function withoutGaps(
  hours: readonly (SkyHour | undefined)[],
  start: number,
  most: number,
): SkyHour[] | undefined {
  const near = Array.from({ length: most }, (_, i) => [-1 - i, 1 + i]).flat()
  const filled = hours.flatMap((hour, i) => {
    const [nearest] = hour ? [hour] : near.flatMap(away => hours[i + away] ?? [])
    return nearest ? { ...nearest, time: new Date(start + i * hourMs) } : []
  })
  return filled.length === hours.length ? filled : undefined
}

/** Millimetres of rain within so many hours after which a river may be dangerous, and after which over its banks. */
export const raisesRivers = 50
export const floodsBanks = 100
const runsOff = 72

/** The weather of one place, as far as it is known, and when it keeps people from going there. */
export class Sky {
  private readonly judged = new Map<string, Stretch[]>()
  private readonly ice = new Map<string, Ice>()
  /** By their time: each day's dangers look at those of the days around it. */
  private readonly hours = new Map<number, SkyHour | undefined>()

  constructor(
    readonly place: Wgs84,
    private readonly air: Foretold,
    private readonly setting: Setting = {},
  ) {}

  /** The same for whoever may choose a sheltered shore. */
  sheltered(): Sky {
    return new Sky(this.place, this.air, { ...this.setting, ground: 'shore' })
  }

  /** On which the place's own hours are spent. */
  get ground(): Ground {
    return this.setting.ground ?? 'shore'
  }

  at(moment: Date | number): SkyHour | undefined {
    return this.air.isOld ? undefined : this.hourAt(nearestHour(moment).getTime())
  }

  private hourAt(fullHour: number): SkyHour | undefined {
    if (!this.hours.has(fullHour)) this.hours.set(fullHour, this.air.hourAt(new Date(fullHour)))
    return this.hours.get(fullHour)
  }

  /** Whether something is known of that day of China. */
  isForetold(day: string): boolean {
    return this.hoursOf(day).some(hour => hour !== undefined)
  }

  private hoursOf(day: string) {
    return Array.from({ length: 24 }, (_, hour) => this.at(midnightOf(day) + hour * hourMs))
  }

  /** All 24, as far as anything is known of that day; `at` tells which are. */
  hoursOn(day: string): SkyHour[] | undefined {
    return withoutGaps(this.hoursOf(day), midnightOf(day), 24)
  }

  /** Missing when some hours on end aren't known. */
  day(day: string): SkyDay | undefined {
    const hours = withoutGaps(this.hoursOf(day), midnightOf(day), longestGap)
    if (!hours) return undefined
    const warmth = hours.map(({ temperature }) => temperature)
    return {
      day,
      lowest: Math.min(...warmth),
      highest: Math.max(...warmth),
      mean: rounded(meanOf(warmth), 1),
      chanceOfRain: greatest(hours.map(({ chanceOfRain }) => chanceOfRain)),
      skycon: prevailingSky(hours),
      ...computeSunTimes(new Date(midnightOf(day) + 8 * hourMs), this.place.lat, this.place.lng),
      hours,
    }
  }

  /** On still water, in the morning. */
  iceOn(day: string): Ice {
    const { air } = this
    const known =
      this.ice.get(day) ??
      iceOn(this.place, day, time => air.temperatureAt?.(time) ?? air.hourAt(time)?.temperature)
    this.ice.set(day, known)
    return known
  }

  /** When somebody should not be there on that day of China and the next, who, and until when. */
  dangersOn(day: string): Stretch[] {
    // Advice asks again and again while it tells a whole day.
    const known = this.judged.get(day)
    if (known) return known
    const isIcebound = this.iceOn(day) !== 'none' && !nearestSea(this.place)
    const dangers = judge(this.hoursAround(day), { ...this.setting, isIcebound })
    this.judged.set(day, dangers)
    return dangers
  }

  /** All that closes some ground at some time of a day, or isn't known of it. */
  dangersOf(day: string): Danger[] {
    return dangersWithin(this.dangersOn(day), midnightOf(day))
  }

  /** The same as it is for whoever stands there. */
  dangersHere(day: string): Stretch[] {
    return seenFrom(this.ground, this.dangersOn(day))
  }

  /** All of them for an answer, whose reader is `judged`. */
  tellDangers(day: string) {
    const { ground, knowsWaves } = this
    return { dangers: writeDangers(this.dangersOn(day)), knowsWaves, ground }
  }

  get river() {
    return this.setting.river
  }

  /** Whether its waves are those of the sea. */
  get knowsWaves(): boolean {
    return this.air.knowsWaves ?? false
  }

  private hoursAround(day: string) {
    const start = midnightOf(day) - leastPause * hourMs
    const length = leastPause + judgedAhead / hourMs
    const { river } = this
    return Array.from({ length }, (_, i) => {
      const time = new Date(start + i * hourMs)
      const isFlooded = river && this.rainUntil(time) >= raisesRivers
      return { ...this.hourAt(time.getTime()), time, isOld: this.air.isOld, isFlooded }
    })
  }

  /** Millimetres on their way down the river; what fell before its gauge was read is in that reading. */
  rainUntil(fullHour: Date): number {
    const end = fullHour.getTime()
    return this.rainSince(Math.max(end - runsOff * hourMs, this.river?.readAt ?? 0), end)
  }

  /** Millimetres between two moments. */
  rainSince(start: number, end: number): number {
    let fallen = 0
    for (let time = nearestHour(end).getTime(); time > start; time -= hourMs) fallen += this.rainAt(time)
    return fallen
  }

  private rainAt(time: number): number {
    const { precipitation = 0, skycon = '' } = this.hourAt(time) ?? {}
    return skycon.includes('SNOW') ? 0 : precipitation
  }

  /** Whether somebody may be there who comes and leaves at these moments. */
  isSafe(start: Date, end: Date): boolean {
    return isOpen(this.dangersOn(dayOf(start)), this.ground, start, end)
  }
}

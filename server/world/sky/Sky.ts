import { dayMs, dayOf, hourMs, midnightOf, nearestHour } from '../../../src/base/chinaTime'
import type { Wgs84 } from '../../../src/base/coordinates'
import { greatest, meanOf, rounded } from '../../../src/base/numbers'
import type { Air } from '../../../src/shared/sky/air'
import { dangersIn, type Ground } from '../../../src/shared/sky/danger'
import { cautionsIn, judge, type Stretch, stretchesBetween } from '../../../src/shared/sky/judgement'
import { leastPause } from '../../../src/shared/sky/pauses'
import { computeSunTimes, type SunTimes } from '../../../src/shared/sky/sun'
import type { Skycon } from '../../../src/shared/sky/words'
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
  /** Metres that waves are high; where nobody tells, the wind does. */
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

/** What a source tells of the air at a place. */
export interface Foretold {
  hourAt(fullHour: Date): SkyHour | undefined
  /** The source has been silent for hours since: this still warns, but recommends nothing any more. */
  isOld?: boolean
}

const isWhole = (hours: (SkyHour | undefined)[]): hours is SkyHour[] => !hours.includes(undefined)

/** So long after a day its last dangers are over, or nobody knows when they will be. */
const lookAhead = 3 * dayMs

/** The weather of one place, as far as it is known, and when it keeps people from going there. */
export class Sky {
  private readonly judged = new Map<string, Stretch[]>()

  constructor(
    readonly place: Wgs84,
    private readonly air: Foretold,
    private readonly ground: Ground = {},
  ) {}

  at(moment: Date | number): SkyHour | undefined {
    return this.air.isOld ? undefined : this.air.hourAt(nearestHour(moment))
  }

  /** Whether something is known of that day of China. */
  isForetold(day: string): boolean {
    return this.hoursOf(day).some(hour => hour !== undefined)
  }

  private hoursOf(day: string) {
    return Array.from({ length: 24 }, (_, hour) => this.at(midnightOf(day) + hour * hourMs))
  }

  /** Missing when one of its hours isn't known. */
  day(day: string): SkyDay | undefined {
    const hours = this.hoursOf(day)
    if (!isWhole(hours)) return undefined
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

  /** When nobody should be there on that day of China and the next, and until when. */
  dangersOn(day: string): Stretch[] {
    return this.once(day, () => judge(this.hoursAround(day), this.ground))
  }

  /** When nobody should go from there onto a reef or out in a boat; none on a reef, where these are dangers. */
  cautionsOn(day: string): Stretch[] {
    if (this.ground.isReef || this.air.isOld) return []
    return this.once(`cautions ${day}`, () => cautionsIn(this.hoursAround(day)))
  }

  /** Advice asks again and again while it tells a whole day. */
  private once(subject: string, find: () => Stretch[]): Stretch[] {
    const known = this.judged.get(subject) ?? find()
    this.judged.set(subject, known)
    return known
  }

  private hoursAround(day: string) {
    const start = midnightOf(day) - leastPause * hourMs
    const length = leastPause + 24 + lookAhead / hourMs
    return Array.from({ length }, (_, i) => {
      const time = new Date(start + i * hourMs)
      const hour = this.air.hourAt(time)
      return hour && (!this.air.isOld || dangersIn(hour, this.ground)?.length) ? hour : { time }
    })
  }

  /** Whether somebody may be there who comes and leaves at these moments. */
  isSafe(start: Date, end: Date): boolean {
    return stretchesBetween(this.dangersOn(dayOf(start)), start, end).length === 0
  }
}

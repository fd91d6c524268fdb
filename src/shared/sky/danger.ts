import { km } from '../unitFactors'
import type { Air } from './air'
import { feltTemperature } from './apparentTemperature'
import { windGradeOf } from './words'

/** Less sight than this is fog. */
export const fogSight = 1.5 * km

/** mm/h */
export const heavyRain = 2.9

/** Metres of waves that wash people off a reef, and off any shore. They come far ahead of a typhoon, without wind. */
const highWaves = 2
const hugeWaves = 4

/** Driving snow with less sight than this hides the way home. */
const blizzardSight = 2 * km

/** °C that it feels like: from here on skin freezes within minutes, or the body can't cool itself any more. */
const deadlyCold = -35
const deadlyHeat = 45

/** Where people are whom a danger may concern; on the shore are also all who look for shelter there. */
export const grounds = ['shore', 'flats', 'reef', 'boat'] as const
export type Ground = (typeof grounds)[number]

/** The sea comes over them first. */
const seaward: readonly Ground[] = ['flats', 'reef', 'boat']

interface DangerWords {
  closes: readonly Ground[]
  text: string
  /** When it comes back, where "又有雷阵雨" is no model. */
  again?: string
}

/** What each danger closes, and what to tell people at the water: a time can stand before it. */
const dangers = {
  thunder: { closes: grounds, text: '有雷阵雨，及早收竿离开水边，别等打雷' },
  storm: { closes: grounds, text: '风大浪急，不要靠近水边' },
  flood: { closes: grounds, text: '水情危险，不要靠近水边' },
  fog: { closes: grounds, text: '能见度差，不要靠近水边，也不要出船', again: '能见度又变差' },
  heavyRain: { closes: grounds, text: '有大雨，小心涨水和路滑' },
  blizzard: { closes: grounds, text: '有暴风雪，看不清路，不要出门' },
  cold: { closes: grounds, text: '酷寒，皮肤很快冻伤，不要在外久留' },
  heat: { closes: grounds, text: '酷热，容易中暑，不要在外久留' },
  surf: { closes: seaward, text: '阵风可达6级，不要下滩、上礁和出船' },
  swell: { closes: seaward, text: '浪高2米以上，不要下滩、上礁和出船', again: '浪又涨到2米以上' },
  /** Nobody knows whether there are any. These two recommend nothing, and forbid nothing either. */
  unknownAir: { closes: grounds, text: '天气未知' },
  unknownWaves: { closes: seaward, text: '浪高未知，不要下滩、上礁和出船' },
} satisfies Record<string, DangerWords>
export type Danger = keyof typeof dangers

export const dangerKinds = Object.keys(dangers) as Danger[]
export const dangerText = (danger: Danger): string => dangers[danger].text
export const closes = (danger: Danger, ground: Ground) => dangers[danger].closes.includes(ground)
export const isUnknown = (danger: Danger) => danger === 'unknownAir' || danger === 'unknownWaves'

/** Without the advice. */
export const briefly = (danger: Danger) => dangerText(danger).split('，')[0]!
export const againText = (danger: Danger) => (dangers[danger] as DangerWords).again ?? `又${briefly(danger)}`

/** What a place adds to its weather. */
export interface Site {
  /** On which its people stand; the shore when it is missing. */
  ground?: Ground
  /** Ice lies there, and neither boats nor reefs. */
  isIcebound?: boolean
  /** While a river is in flood: when its level is read next. Nobody knows it after that. */
  floodUntil?: Date
  /** Whoever tells of the weather never tells of waves, so that they can't be missing. */
  isWithoutWaves?: boolean
}

/** A full hour at some place. What isn't known of it is missing. */
export interface PlaceHour
  extends Pick<
    Air,
    | 'skycon'
    | 'temperature'
    | 'apparentTemperature'
    | 'humidity'
    | 'windSpeed'
    | 'gust'
    | 'precipitation'
    | 'visibility'
  > {
  time: Date
  /** Metres */
  waves?: number
  /** So much rain has fallen by then that the river there may be over its banks. */
  isFlooded?: boolean
  /** Told so long ago that it still warns, but calls nothing calm any more. */
  isOld?: boolean
}

/** In m/s; where nobody tells them, those that such a wind mostly has. */
export const gustOf = ({ gust, windSpeed }: Pick<Air, 'gust' | 'windSpeed'>) =>
  gust ?? (windSpeed === undefined ? undefined : 1.5 * windSpeed)

/** Why somebody should not be there in this hour. Where a figure is missing, another may tell the same. */
export function dangersIn(hour: PlaceHour, { isWithoutWaves }: Pick<Site, 'isWithoutWaves'> = {}): Danger[] {
  const { skycon, precipitation, waves } = hour
  const gust = gustOf(hour)
  const closing = closedBy({ ...hour, gust })
  // Whoever may not come to the water need not hear of reefs and boats, too.
  if (closing) return [closing]
  const isKnown = ![skycon, gust, precipitation, feltTemperature(hour)].includes(undefined) && !hour.isOld
  const ofAir = rainIn(hour) ?? (isKnown ? undefined : 'unknownAir')
  const found: Danger[] = ofAir ? [ofAir] : []
  if (windGradeOf(gust ?? 0) >= 6) found.push('surf')
  else if ((waves ?? 0) >= highWaves) found.push('swell')
  else if (isKnown && waves === undefined && !isWithoutWaves) found.push('unknownWaves')
  return found
}

/** In fog nobody should be at the water at all, in heavy rain one may. */
function closedBy(hour: PlaceHour): Danger | undefined {
  const { skycon = '', gust = 0, waves = 0, visibility = usualSight(skycon) } = hour
  const grade = windGradeOf(gust)
  if (skycon === 'THUNDER_SHOWER') return 'thunder'
  if (grade >= 7 || waves >= hugeWaves) return 'storm'
  if (skycon.includes('SNOW') && visibility < blizzardSight && grade >= 5) return 'blizzard'
  if (skycon === 'FOG' || visibility < fogSight) return 'fog'
  const felt = feltTemperature(hour) ?? 0
  if (felt <= deadlyCold) return 'cold'
  return felt >= deadlyHeat ? 'heat' : undefined
}

/** Where nobody tells it. */
const usualSight = (skycon: string) => (skycon === 'STORM_SNOW' ? fogSight : Number.POSITIVE_INFINITY)

const rainIn = ({ skycon = '', precipitation = 0 }: PlaceHour): Danger | undefined =>
  precipitation >= heavyRain && !skycon.includes('SNOW') ? 'heavyRain' : undefined

import { dayOf, hourMs, midnightOf } from '../../base/chinaTime'
import { readGcj02 } from '../../base/coordinates'
import {
  eachOnce,
  flat,
  listOf,
  named,
  number,
  oneOf,
  optional,
  orElse,
  type RecordOf,
  record,
  text,
  textOrEmpty,
  wholeNumber,
} from '../../base/readers'
import { hourOfDay } from '../../common/hourWindow'
import { areCut, openParts, scoreAt, stillTrue } from '../../common/sky/heed'
import { heavyRain } from '../../shared/sky/danger'
import { type Judged, judgeAnswer, judged, type Stretch } from '../../shared/sky/judgement'
import { hPa, kmh, numberIn } from '../../shared/unitFactors'

export type FishingMethod = 't' | 'l' | 'h'
export const readMethod = oneOf<FishingMethod>('t', 'l', 'h')

export const fishingMethods = [
  { code: 't', name: '台钓' },
  { code: 'l', name: '路亚' },
  { code: 'h', name: '海钓' },
] as const satisfies { code: FishingMethod; name: string }[]

/** Anything but a clear "no" counts as locked. */
const readLock = (value: unknown) => value !== false && String(value).toLowerCase() !== 'false'

const indexFish = {
  fishId: text,
  fishName: textOrEmpty,
  fishImage: textOrEmpty,
  dayIndex: orElse(wholeNumber, 0),
  lock: readLock,
  preferredWeather: textOrEmpty,
  /** One line of advice below the name. */
  strategyNote: textOrEmpty,
}
/** A species that the index is offered for. */
export type IndexFish = RecordOf<typeof indexFish>

export const readIndexFishList = orElse(
  eachOnce(listOf(record(indexFish)), ({ fishId }) => fishId),
  [],
)

const hourlyIndex = {
  hour: named('hours', hourOfDay),
  /** How well the fish bite, 0..100. */
  score: optional(wholeNumber),
  /** °C */
  temperature: optional(number),
  /** Pascals */
  pressure: optional(numberIn(hPa)),
  /** Fraction of 1. */
  humidity: optional(number),
  /** m/s, as are gusts. */
  windSpeed: optional(numberIn(kmh)),
  gust: optional(numberIn(kmh)),
  /** A sky code. */
  weather: textOrEmpty,
}
export type HourlyIndex = RecordOf<typeof hourlyIndex>

const goldenWindow = {
  start: named('startHour', hourOfDay),
  end: named('endHour', hourOfDay),
  avgScore: optional(wholeNumber),
}
/** A good time to fish. */
export type GoldenWindow = RecordOf<typeof goldenWindow>

const readTaidiaoGear = record({
  baitType: named('bait_type', textOrEmpty),
  lineGroup: named('line_group', textOrEmpty),
  hookSelection: named('hook_selection', textOrEmpty),
  targetFish: named('target_fish', textOrEmpty),
})

const readLureGear = record({
  lureRecommendation: named('lure_recommendation', textOrEmpty),
  lineSelection: named('line_selection', textOrEmpty),
  spot: textOrEmpty,
  rodReel: named('rod_reel', textOrEmpty),
})

const gearAdvice = { taidiao: optional(readTaidiaoGear), lure: optional(readLureGear) }
export type GearAdvice = RecordOf<typeof gearAdvice>

const readAiAdvice = record({
  fishingAdvice: textOrEmpty,
  gearAdvice: named('gear_advice', optional(record(gearAdvice))),
})

const fishIndexData = {
  ...judged,
  /** Off the coast to which whoever asks inland is sent, and the name of its district. */
  position: optional(flat(readGcj02)),
  coast: optional(text),
  /** Of its weather. */
  source: optional(text),
  /** What to know before any advice; only our own server tells it. */
  fishingRule: optional(text),
  aiAdvice: optional(readAiAdvice),
  goldenWindowList: orElse(
    eachOnce(listOf(record(goldenWindow), 12), ({ start }) => start),
    [],
  ),
  hourly: orElse(
    eachOnce(listOf(record(hourlyIndex), 48), ({ hour }) => hour),
    [],
  ),
}
/** One species on one day at one place. */
export type FishIndexData = RecordOf<typeof fishIndexData>

export const readFishIndexData = record(fishIndexData)

/** With what the phone makes of its hours, as not every server has judged them. */
export const reckoned = (index: FishIndexData, day: string): FishIndexData & Judged => ({
  ...index,
  reckoned: judgeAnswer(
    index.hourly.map(({ hour, weather, ...air }) => ({
      ...air,
      skycon: weather || undefined,
      precipitation: /(HEAVY|STORM)_RAIN/.test(weather) ? heavyRain : 0,
      time: new Date(midnightOf(day) + hour * hourMs),
    })),
  ),
})

/** What holds at this moment of what was told of the day. */
export function indexNow(index: FishIndexData, dangers: readonly Stretch[], now: Date): FishIndexData {
  const day = dayOf(now)
  const scoreIn = ({ hour, score }: HourlyIndex) =>
    score === undefined ? undefined : scoreAt(dangers, midnightOf(day) + hour * hourMs, score)
  const { fishingAdvice = '', gearAdvice } = index.aiAdvice ?? {}
  const goldenWindowList = openParts(dangers, day, index.goldenWindowList)
  const isCut = areCut(index.goldenWindowList, goldenWindowList)
  const advice = isCut ? '' : stillTrue(fishingAdvice, index, dangers, now)
  const lure = gearAdvice?.lure
  return {
    ...index,
    hourly: index.hourly.map(each => ({ ...each, score: scoreIn(each) })),
    goldenWindowList,
    aiAdvice: index.aiAdvice && {
      // The place to stand belongs to the hours of the advice.
      gearAdvice: gearAdvice && { ...gearAdvice, lure: lure && { ...lure, spot: advice && lure.spot } },
      fishingAdvice: advice,
    },
  }
}

import { dayOf, hourMs, midnightOf } from '../../base/chinaTime'
import {
  eachOnce,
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
import { asOf, throughDay } from '../../common/throughDay'
import { judged, type Stretch } from '../../shared/sky/judgement'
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
  ...throughDay({ fishingAdvice: textOrEmpty }),
  gearAdvice: named('gear_advice', optional(record(gearAdvice))),
})

const fishIndexData = {
  ...judged,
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

/** What holds at this moment of what was told of the day. */
export function indexNow(index: FishIndexData, dangers: readonly Stretch[], now: Date): FishIndexData {
  const day = dayOf(now)
  const scoreIn = ({ hour, score }: HourlyIndex) =>
    score === undefined ? undefined : scoreAt(dangers, midnightOf(day) + hour * hourMs, score)
  const { fishingAdvice = '' } = index.aiAdvice ? asOf(index.aiAdvice, now) : {}
  const goldenWindowList = openParts(dangers, day, index.goldenWindowList)
  const rest = areCut(index.goldenWindowList, goldenWindowList) ? '' : fishingAdvice
  return {
    ...index,
    hourly: index.hourly.map(each => ({ ...each, score: scoreIn(each) })),
    goldenWindowList,
    aiAdvice: index.aiAdvice && {
      gearAdvice: index.aiAdvice.gearAdvice,
      fishingAdvice: stillTrue(rest, dangers, now),
    },
  }
}

import { readGcj02 } from '../../base/coordinates'
import {
  flat,
  inside,
  listOf,
  map,
  named,
  number,
  optional,
  orElse,
  type Reader,
  type RecordOf,
  record,
  tagTexts,
  text,
  wholeNumber,
} from '../../base/readers'
import { readCatchSummaries } from '../../caught/catchSummary'
import { hourOfDay, withAnEnd } from '../../common/hourWindow'
import { picture } from '../../common/imageUrl'
import { fromKilometresIfKnown } from '../../common/units'
import { judged } from '../../shared/sky/judgement'
import { kmh, numberIn } from '../../shared/unitFactors'
import { visitors } from '../activeAngler'
import { commonDetail } from '../commonDetail'

/** Missing when none of its fields can be read. */
const filled = <T extends object>(block: Reader<T>) =>
  optional(map(block, fields => (Object.keys(fields).length > 0 ? fields : undefined)))

const spotAdvice = {
  score: optional(number),
  /** What each factor adds to the score, 33 points at most. */
  weatherScore: optional(number),
  terrainScore: optional(number),
  historyScore: optional(number),
  aiAdvice: optional(text),
}

/** m/s */
const wind = optional(inside('speed', numberIn(kmh)))

const spotWeather = {
  source: optional(text),
  /** °C */
  temperature: optional(record({ min: optional(number), max: optional(number) })),
  wind,
  windDaily: optional(record({ min: wind, max: wind })),
  comfort: optional(record({ desc: optional(text) })),
  suggestion: optional(text),
}

const readGoldenWindow = map(
  record({
    start: named('startHour', optional(hourOfDay)),
    end: named('endHour', optional(hourOfDay)),
    avgScore: optional(number),
  }),
  withAnEnd,
)

const spotFigures = {
  goldenWindows: named('goldenWindowList', orElse(listOf(readGoldenWindow), [])),
  /** Of the last thirty days, oldest first. */
  catchDays: named('catchRecordDaysFish', orElse(listOf(record({ date: text, count: number })), [])),
}

const nearbySpot = {
  id: optional(text),
  name: optional(text),
  distance: fromKilometresIfKnown,
  score: optional(number),
  position: optional(flat(readGcj02)),
}

const spotDetail = {
  ...commonDetail,
  ...judged,
  id: optional(text),
  cityName: optional(text),
  adName: optional(text),
  /** "1" for the platform itself. */
  sourceType: optional(text),
  /** What to know before any advice; only our own server tells it. */
  fishingRule: optional(text),
  photos: named('picList', orElse(listOf(picture), [])),
  tags: named('feedbackTags', orElse(tagTexts, [])),
  advice: named('aiAnalysis', filled(record(spotAdvice))),
  figures: named('dataAnalysis', filled(record(spotFigures))),
  weather: named('dayWeather', filled(record(spotWeather))),
  catches: named('catchRecordList', orElse(readCatchSummaries, [])),
  feedback: named(
    'feedbackList',
    optional(
      record({
        score: named('feedbackScore', optional(number)),
        count: named('feedbackCount', orElse(wholeNumber, 0)),
      }),
    ),
  ),
  nearbySpots: named('nearWaterSpotList', orElse(listOf(record(nearbySpot)), [])),
  ...visitors,
}

export type SpotAdvice = RecordOf<typeof spotAdvice>
export type SpotWeather = RecordOf<typeof spotWeather>
export type SpotFigures = RecordOf<typeof spotFigures>
export type NearbySpot = RecordOf<typeof nearbySpot>

/** What the server tells of a fishing spot, or of a bridge from which people fish. */
export type SpotDetail = RecordOf<typeof spotDetail>
export const readSpotDetail = record(spotDetail)

/** The answer without what it says of its day: advice, weather, best hours and scores. */
export const withoutToday = (spot: SpotDetail): SpotDetail => ({
  ...spot,
  fishingRule: undefined,
  advice: undefined,
  weather: undefined,
  figures: spot.figures && { ...spot.figures, goldenWindows: [] },
  nearbySpots: spot.nearbySpots.map(near => ({ ...near, score: undefined })),
})

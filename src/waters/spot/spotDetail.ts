import {
  listOf,
  map,
  named,
  number,
  optional,
  orElse,
  type RecordOf,
  record,
  tagTexts,
  text,
  wholeNumber,
  yesNo,
} from '../../base/values'
import { hourOfDay, withAnEnd } from '../../common/hourWindow'
import { picture } from '../../common/imageUrl'
import { readCatchSummaries } from '../../fish/catchSummary'
import { visitors } from '../activeAngler'

export const spotAdvice = {
  score: optional(number),
  /** What each factor adds to the score, 33 points at most. */
  weatherScore: optional(number),
  terrainScore: optional(number),
  historyScore: optional(number),
  aiAdvice: optional(text),
}

/** km/h */
const wind = optional(map(record({ speed: number }), ({ speed }) => speed))

export const spotWeather = {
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

export const spotFigures = {
  goldenWindows: named('goldenWindowList', orElse(listOf(readGoldenWindow), [])),
  /** Of the last thirty days, oldest first. */
  catchDays: named('catchRecordDaysFish', orElse(listOf(record({ date: text, count: number })), [])),
}

export const nearbySpot = {
  id: optional(text),
  name: optional(text),
  /** Kilometres. */
  distance: optional(number),
  score: optional(number),
  lat: optional(number),
  lng: named('lon', optional(number)),
}

const spotDetail = {
  name: optional(text),
  cityName: optional(text),
  adName: optional(text),
  address: optional(text),
  lat: optional(number),
  lng: named('lon', optional(number)),
  /** Kilometres. */
  distance: optional(number),
  rating: optional(number),
  layerType: named('layerDictType', orElse(wholeNumber, 8)),
  followed: optional(yesNo),
  photos: named('picList', orElse(listOf(picture), [])),
  tags: named('feedbackTags', orElse(tagTexts, [])),
  advice: named('aiAnalysis', optional(record(spotAdvice))),
  figures: named('dataAnalysis', optional(record(spotFigures))),
  weather: named('dayWeather', optional(record(spotWeather))),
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

/** What the server tells of a fishing spot. */
export type SpotDetail = RecordOf<typeof spotDetail>
export const readSpotDetail = record(spotDetail)

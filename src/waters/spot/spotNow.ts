import { dayOf } from '../../base/chinaTime'
import { areCut, openParts, scoreAt, stillTrue } from '../../common/sky/heed'
import type { Stretch } from '../../shared/sky/judgement'
import { warningToday } from '../../shared/sky/warnings'
import { dayWeatherAdvice } from '../../weather/verdicts'
import { isClosed } from '../closedTag'
import type { SpotAdvice, SpotDetail, SpotWeather } from './spotDetail'

type Dangers = readonly Stretch[]

/** What holds at this moment of what was told of a spot's day. */
export function spotNow(spot: SpotDetail, dangers: Dangers, now: Date): SpotDetail {
  const { advice, weather, figures, nearbySpots } = spot
  const windows = figures?.goldenWindows ?? []
  const goldenWindows = openParts(dangers, dayOf(now), windows)
  return {
    ...spot,
    advice: advice && adviceNow(spot, advice, dangers, now),
    weather: isClosed(spot)
      ? // No weather is good for fishing where nobody may.
        weather && { ...weather, suggestion: undefined }
      : weatherNow(spot, dangers, now, areCut(windows, goldenWindows)),
    figures: figures && { ...figures, goldenWindows },
    nearbySpots: nearbySpots.map(near => ({ ...near, score: scoreNow(near.score, dangers, now) })),
  }
}

const scoreNow = (score: number | undefined, dangers: Dangers, now: Date) =>
  score === undefined ? undefined : scoreAt(dangers, now.getTime(), score)

function adviceNow(spot: SpotDetail, advice: SpotAdvice, dangers: Dangers, now: Date): SpotAdvice {
  return {
    ...advice,
    score: scoreNow(advice.score, dangers, now),
    aiAdvice: stillTrue(advice.aiAdvice ?? '', spot, dangers, now) || undefined,
  }
}

/**
 * Without a word of the server's, the temperatures speak where nothing is dangerous.
 * @param isCut the best hours are closed by now, and it is no use that the fish bite
 */
function weatherNow(spot: SpotDetail, dangers: Dangers, now: Date, isCut: boolean): SpotWeather | undefined {
  const { weather } = spot
  if (!weather) return undefined
  const told = isCut ? '' : weather.suggestion
  const isFine = told === undefined && !warningToday(dangers, now)
  const words = isFine ? dayWeatherAdvice(weather) : stillTrue(told ?? '', spot, dangers, now)
  return { ...weather, suggestion: words || undefined }
}

import { dayOf } from '../../base/chinaTime'
import { briefedOf, openParts, scoreAt, warnedOf } from '../../common/sky/heed'
import { asOf } from '../../common/throughDay'
import type { Stretch } from '../../shared/sky/judgement'
import { warningToday } from '../../shared/sky/warnings'
import { dayWeatherAdvice } from '../../weather/verdicts'
import type { SpotAdvice, SpotDetail, SpotWeather } from './spotDetail'

type Dangers = readonly Stretch[]

/** What holds at this moment of what was told of a spot's day. */
export function spotNow(spot: SpotDetail, dangers: Dangers, now: Date): SpotDetail {
  const { advice, weather, figures, nearbySpots } = spot
  return {
    ...spot,
    advice: advice && adviceNow(advice, dangers, now),
    weather: weather && { ...weather, suggestion: suggestionNow(weather, dangers, now) },
    figures: figures && {
      ...figures,
      goldenWindows: openParts(dangers, dayOf(now), figures.goldenWindows),
    },
    nearbySpots: nearbySpots.map(near => ({ ...near, score: scoreNow(near.score, dangers, now) })),
  }
}

const scoreNow = (score: number | undefined, dangers: Dangers, now: Date) =>
  score === undefined ? undefined : scoreAt(dangers, now.getTime(), score)

function adviceNow(advice: SpotAdvice, dangers: Dangers, now: Date): SpotAdvice {
  const { outlook, aiAdvice = '', ...told } = asOf(advice, now)
  return {
    ...told,
    score: scoreNow(told.score, dangers, now),
    aiAdvice: briefedOf(outlook ?? aiAdvice, dangers, now) || undefined,
  }
}

/** Warnings come first. Without a word of the server's, the temperatures speak where nothing is dangerous. */
function suggestionNow(weather: SpotWeather, dangers: Dangers, now: Date): string | undefined {
  const { outlook, suggestion } = asOf(weather, now)
  const told = outlook ?? suggestion
  if (told === undefined && !warningToday(dangers, now)) return dayWeatherAdvice(weather)
  return warnedOf(told ?? '', dangers, now) || undefined
}

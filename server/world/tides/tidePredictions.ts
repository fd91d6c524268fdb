import { createTidePredictor, type TidePrediction } from '@neaps/tide-predictor'
import { dayMs, hourMs, midnightOf, minuteMs } from '../../../src/base/chinaTime'
import { cm } from '../../../src/common/units'
import { harmonicsOf, type TideStation } from './tideStations'

export interface TideHour {
  time: Date
  /** Metres above the lowest tide that the port can have. */
  height: number
  /** Metres that the water rises or falls within an hour. */
  change: number
  rising: boolean
}

export interface TurningPoint {
  /** To the minute. */
  time: Date
  /** Metres */
  height: number
  high: boolean
}

const predictors = new Map<string, TidePrediction>()

function predictorOf(station: TideStation): TidePrediction {
  const known = predictors.get(station.stationNo)
  if (known) return known
  const { meanLevel, waves } = harmonicsOf(station)
  const predictor = createTidePredictor(waves, { offset: meanLevel, prominenceThreshold: 0 })
  predictors.set(station.stationNo, predictor)
  return predictor
}

/** A day of China, 00:00 to 24:00: the curve of a day ends where that of the next begins. */
export function tideHours(station: TideStation, day: string): TideHour[] {
  const midnight = midnightOf(day)
  const halfHours = predictorOf(station).getTimelinePrediction({
    start: new Date(midnight - hourMs / 2),
    end: new Date(midnight + 24.5 * hourMs),
    timeFidelity: 1800,
  })
  const level = (i: number) => halfHours[i]?.level ?? 0
  const turns = turnsAround(station, midnight)
  return Array.from({ length: 25 }, (_, hour) => {
    const time = new Date(midnight + hour * hourMs)
    return {
      time,
      height: level(hour * 2 + 1),
      change: Math.abs(level(hour * 2 + 2) - level(hour * 2)),
      rising: turns.find(turn => turn.time > time)?.high ?? false,
    }
  })
}

/** High and low waters of a day of China, in turn. */
export function turningPoints(station: TideStation, day: string): TurningPoint[] {
  const midnight = midnightOf(day)
  return turnsAround(station, midnight).filter(
    ({ time }) => time.getTime() >= midnight && time.getTime() < midnight + dayMs,
  )
}

/** The lowest and the highest water of the lunar month that a day of China is the middle of, in metres. */
export function monthlyRange(station: TideStation, day: string): { lowest: number; highest: number } {
  const heights = turnsAround(station, midnightOf(day), 14).map(({ height }) => height)
  return { lowest: Math.min(...heights), highest: Math.max(...heights) }
}

/** Those of so many days before and after, too. */
function turnsAround(station: TideStation, midnight: number, days = 1): TurningPoint[] {
  // Whether a small bump counts is judged by its neighbours, so these must be in sight.
  const around = predictorOf(station).getExtremesPrediction({
    start: new Date(midnight - days * dayMs),
    end: new Date(midnight + (days + 1) * dayMs),
  })
  const points = around.map(({ time, level, high }) => ({
    time: new Date(Math.round(time.getTime() / minuteMs) * minuteMs),
    height: level,
    high,
  }))
  return withoutRipples(points)
}

/**
 * Drops each pair of neighbours that differ by less than a centimetre. The predictor has such a filter,
 * too, but takes out single points, which leaves one low water after another at ports with unequal tides.
 */
function withoutRipples(points: TurningPoint[]): TurningPoint[] {
  const steps = points.slice(1).map((point, i) => Math.abs(point.height - points[i]!.height))
  const least = Math.min(...steps)
  if (!(least < 1 * cm)) return points
  const at = steps.indexOf(least)
  return withoutRipples(points.filter((_, i) => i !== at && i !== at + 1))
}

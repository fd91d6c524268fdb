import { createTidePredictor, type TidePrediction } from '@neaps/tide-predictor'
import { dayMs, dayOf, hourMs, midnightOf, minuteMs } from '../../../src/base/chinaTime'
import { cm } from '../../../src/shared/unitFactors'
import { harmonicsOf, type TideStation } from './tideStations'

export interface TideHour {
  time: Date
  /** Metres above the lowest tide that the port can have. */
  height: number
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
  const turns = turnsAround(station, midnight)
  return levelsBetween(station, new Date(midnight), new Date(midnight + dayMs), hourMs).map(level => ({
    ...level,
    rising: turns.find(({ time }) => time > level.time)?.high ?? false,
  }))
}

/** High and low waters of a day of China, in turn. */
export function turningPoints(station: TideStation, day: string): TurningPoint[] {
  const midnight = midnightOf(day)
  return turnsAround(station, midnight).filter(
    ({ time }) => time.getTime() >= midnight && time.getTime() < midnight + dayMs,
  )
}

/** Of the widest step around: what rises or falls by less is a lull on the way to the next high water. */
const leastTide = 0.2

/** The high waters of a day of China that fish and anglers notice. */
export function highWatersOf(station: TideStation, day: string): Date[] {
  const midnight = midnightOf(day)
  const turns = turnsAround(station, midnight)
  const steps = turns.slice(1).map((turn, i) => Math.abs(turn.height - turns[i]!.height))
  const widest = Math.max(...steps)
  const isWide = (step = widest) => step > leastTide * widest
  return turns
    .filter(({ high }, i) => high && isWide(steps[i - 1]) && isWide(steps[i]))
    .map(({ time }) => time)
    .filter(time => dayOf(time) === day)
}

/** The first one after a day of China. */
export const nextTurningPoint = (station: TideStation, day: string): TurningPoint | undefined =>
  turnsAround(station, midnightOf(day)).find(({ time }) => time.getTime() >= midnightOf(day) + dayMs)

export interface Ebb {
  high: TurningPoint
  low: TurningPoint
}

/** All that fall within a day of China, be it for a part. */
export function ebbsOf(station: TideStation, day: string): Ebb[] {
  const midnight = midnightOf(day)
  const turns = turnsAround(station, midnight)
  return turns.flatMap((high, i) => {
    const low = turns[i + 1]
    const isOfDay = high.time.getTime() < midnight + dayMs && low && low.time.getTime() >= midnight
    return high.high && isOfDay ? { high, low } : []
  })
}

export interface Level {
  time: Date
  /** Metres */
  height: number
}

/** At each full step of so many milliseconds. */
export function levelsBetween(station: TideStation, from: Date, until: Date, step: number): Level[] {
  const start = new Date(Math.ceil(from.getTime() / step) * step)
  const points = predictorOf(station).getTimelinePrediction({ start, end: until, timeFidelity: step / 1000 })
  return points.map(({ time, level }) => ({ time, height: level }))
}

/** Those of the days before and after, too. */
function turnsAround(station: TideStation, midnight: number): TurningPoint[] {
  // Whether a small bump counts is judged by its neighbours, so these must be in sight.
  const around = predictorOf(station).getExtremesPrediction({
    start: new Date(midnight - dayMs),
    end: new Date(midnight + 2 * dayMs),
  })
  const points = around.map(({ time, level, high }) => ({
    time: new Date(Math.round(time.getTime() / minuteMs) * minuteMs),
    height: level,
    high,
  }))
  return withoutRipples(points)
}

/** Metres. A higher limit would flatten water on the phones' curves, which turn only where a turn is told. */
const leastTurn = 5 * cm

/**
 * Drops each pair of neighbours between which nobody sees the water turn. The predictor has such a filter, too, but
 * takes out single points, which leaves one low water after another at ports with unequal tides.
 */
function withoutRipples(points: TurningPoint[]): TurningPoint[] {
  const steps = points.slice(1).map((point, i) => Math.abs(point.height - points[i]!.height))
  const least = Math.min(...steps)
  if (!(least < leastTurn)) return points
  const at = steps.indexOf(least)
  return withoutRipples(points.filter((_, i) => i !== at && i !== at + 1))
}

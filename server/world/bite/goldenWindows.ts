import { meanOf } from '../../../src/base/numbers'
import type { SkyHour } from '../sky/sky'

/** From one full hour to another; past midnight when the end is the smaller one. */
export interface GoldenWindow {
  startHour: number
  endHour: number
  avgScore: number
}

const longest = 5
const most = 3
/** Less than any score: such an hour is in no window. */
const never = 0

interface Hour {
  score: number
  sky: Pick<SkyHour, 'danger'>
}

/**
 * The day's best stretches, best first. Even a poor day has one, with its poor score; one that is dangerous from
 * hour to hour has none.
 */
export function goldenWindows(hours: readonly Hour[]): GoldenWindow[] {
  const isSafe = (hour: number) => !hours.at(hour % hours.length)!.sky.danger
  // A window needs an end, so no hour makes one alone.
  const scores = hours.map(({ score }, hour) =>
    isSafe(hour) && (isSafe(hour - 1) || isSafe(hour + 1)) ? score : never,
  )
  const top = Math.max(...scores)
  if (top === never) return []
  const windows = goodRuns(scores, top * 0.8).map(run => windowOf(scores, run))
  return windows.sort((a, b) => b.avgScore - a.avgScore).slice(0, top < 45 ? 1 : most)
}

/** Whether a window of today has its last full hour still ahead; one across midnight always has. */
export const isAhead = ({ startHour, endHour }: GoldenWindow, hour: number) =>
  endHour > hour || endHour < startHour

/** Neighbouring hours above the limit, with 23:00 and 00:00 as neighbours. */
function goodRuns(scores: number[], limit: number): number[][] {
  const good = scores.map(score => score >= limit)
  const firstBad = good.indexOf(false)
  const runs: number[][] = []
  for (let step = 0; step < scores.length; step++) {
    const hour = (Math.max(firstBad, 0) + step) % scores.length
    if (!good[hour]) continue
    const last = runs.at(-1)
    if (last?.at(-1) === (hour + scores.length - 1) % scores.length) last.push(hour)
    else runs.push([hour])
  }
  return runs
}

function windowOf(scores: number[], run: number[]): GoldenWindow {
  const hours = run.length === 1 ? withBetterNeighbour(scores, run[0]!) : bestPart(scores, run)
  return { startHour: hours[0]!, endHour: hours.at(-1)!, avgScore: Math.round(mean(scores, hours)) }
}

/** A window needs an end, so a single good hour takes in the better of its neighbours. */
function withBetterNeighbour(scores: number[], hour: number): number[] {
  const before = (hour + scores.length - 1) % scores.length
  const after = (hour + 1) % scores.length
  return scores[before]! > scores[after]! ? [before, hour] : [hour, after]
}

function bestPart(scores: number[], run: number[]): number[] {
  const parts = run
    .map((_, i) => run.slice(i, i + longest))
    .filter((part, i) => i === 0 || part.length === longest)
  return parts.reduce((best, part) => (mean(scores, part) > mean(scores, best) ? part : best))
}

const mean = (scores: number[], hours: number[]) => meanOf(hours.map(hour => scores[hour]!))

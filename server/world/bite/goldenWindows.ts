import { meanOf } from '../../../src/base/numbers'
import type { BiteHour } from './biteIndex'

/** From one full hour to a later one of the same day: readers take the hours after midnight for this morning's. */
export interface GoldenWindow {
  startHour: number
  endHour: number
  avgScore: number
}

const most = 3
/** Nobody gets up earlier: what comes before belongs to the night that began the day before. */
const dawn = 5
/** Less than any score: such an hour is in no window. */
const never = 0

/**
 * The day's best stretches, the one with the best hour first. Even a poor day has one, with its poor score; one that
 * is dangerous from hour to hour has none.
 * @param hours the day's 24
 * @param from earlier hours don't count
 */
export function goldenWindows(
  hours: readonly Pick<BiteHour, 'score' | 'isSafe'>[],
  from = 0,
): GoldenWindow[] {
  const isSafe = (hour: number) => hour >= from && hours[hour]?.isSafe === true
  // A window needs an end, so no hour makes one alone.
  const scores = hours.map(({ score }, hour) =>
    isSafe(hour) && (isSafe(hour - 1) || isSafe(hour + 1)) ? score : never,
  )
  const top = Math.max(...scores)
  if (top === never) return []
  const topByDay = Math.max(...scores.slice(dawn))
  // After a good midnight the day is measured by itself, or whoever looks at dawn reads that all is over.
  const isDayWorthIt = topByDay >= top / 2
  const topAt = (hour: number) => (hour >= dawn && isDayWorthIt ? topByDay : top)
  const bestOf = (run: number[]) => Math.max(...run.map(hour => scores[hour]!))
  const bests = [scores.indexOf(top), scores.indexOf(topByDay, dawn)]
  return goodRuns(scores, hour => topAt(hour) * 0.8)
    .sort((a, b) => bestOf(b) - bestOf(a))
    .slice(0, most)
    .map(run => windowOf(scores, run, bests))
}

/** As pages list them that speak of the day, not of the best. */
export const inOrder = (windows: readonly GoldenWindow[]) =>
  windows.toSorted((a, b) => a.startHour - b.startHour)

/** Whether a window of today has its last full hour still ahead. */
export const isAhead = ({ endHour }: GoldenWindow, hour: number) => endHour > hour

/** Neighbouring hours above their limits. */
function goodRuns(scores: number[], limitAt: (hour: number) => number): number[][] {
  const runs: number[][] = []
  for (const [hour, score] of scores.entries()) {
    if (score < limitAt(hour)) continue
    const last = runs.at(-1)
    if (last?.at(-1) === hour - 1) last.push(hour)
    else runs.push([hour])
  }
  return runs
}

function windowOf(scores: number[], run: number[], bests: readonly number[]): GoldenWindow {
  const last = run.at(-1)!
  const isAlone = run.length === 1
  // An hour lasts until the next one begins: a window that ended with the day's best one would be over when that comes.
  const canGrow = (scores[last + 1] ?? never) > never
  if ((isAlone || bests.includes(last)) && canGrow) run.push(last + 1)
  else if (isAlone) run.unshift(last - 1)
  const avgScore = Math.round(meanOf(run.map(hour => scores[hour]!)))
  return { startHour: run[0]!, endHour: run.at(-1)!, avgScore }
}

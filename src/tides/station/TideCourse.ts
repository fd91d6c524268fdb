import { hourMs } from '../../base/chinaTime'
import { clamp, meanOf } from '../../base/numbers'
import { SmoothLine, type XY } from '../../common/charts/SmoothLine'
import type { TideDetail } from './tideDetail'

/** A high or low water. */
export interface TideTurn {
  /** Hours since the day began. */
  hour: number
  /** Metres */
  height: number
  isHigh: boolean
}

type Told = Pick<TideDetail, 'hours' | 'turningPoints' | 'nextTurningPoint'>

/**
 * A day's tide at any minute. Curve, heights and direction all come from one line through the hours' heights and
 * the turning points, which turns at these and nowhere else: so they cannot contradict one another.
 * Times are hours since the day began, heights metres.
 */
export class TideCourse {
  readonly line: SmoothLine
  /** In their order, with the first one after the day where it is told. */
  private readonly allTurns: TideTurn[]

  /** @param day its midnight */
  constructor({ hours, turningPoints, nextTurningPoint: next }: Told, day: Date) {
    const hourOfDay = (time: Date) => (time.getTime() - day.getTime()) / hourMs
    const measured = withinDay(
      hours.map(({ time, height }, i) => ({
        x: time ? hourOfDay(time) : i,
        y: height,
      })),
    )
    const turning = withinDay(
      turningPoints.map(({ time, height }) => ({
        x: time ? hourOfDay(time) : Number.NaN,
        y: height,
      })),
    )
    if (next?.time && next.height !== undefined) turning.push({ x: hourOfDay(next.time), y: next.height })
    this.allTurns = turning.map((point, i) => ({
      hour: point.x,
      height: point.y,
      isHigh: isHigh(point, [turning[i - 1], turning[i + 1]], measured),
    }))
    this.line = new SmoothLine(this.through(upToMidnight(measured, this.turns.length)))
  }

  /** Those of the day. */
  get turns(): TideTurn[] {
    return this.allTurns.filter(({ hour }) => hour < 24)
  }

  heightAt(hour: number): number | undefined {
    return this.line.at(hour)
  }

  /** The turn after this hour, which may be tomorrow's. */
  nextTurn(hour: number): TideTurn | undefined {
    return this.allTurns.find(turn => turn.hour > hour)
  }

  /** Follows the turning points; only a day without any goes by its hours. */
  isRising(hour: number): boolean | undefined {
    const [before, after] = [this.allTurns.findLast(turn => turn.hour <= hour), this.nextTurn(hour)]
    if (before && after) return after.height > before.height
    if (after) return after.isHigh
    if (before) return !before.isHigh
    const { points } = this.line
    const right = points.findIndex(point => point.x > hour)
    const [from, to] = right < 0 ? points.slice(-2) : [points[right - 1], points[right]]
    return from && to ? to.y >= from.y : undefined
  }

  /** Where the day's water stands highest and lowest: at a turn, or at one of its ends. */
  get extremes(): { highest: XY; lowest: XY } | undefined {
    const [first, ...others] = this.line.points
    if (!first) return undefined
    return {
      highest: others.reduce((best, point) => (point.y > best.y ? point : best), first),
      lowest: others.reduce((best, point) => (point.y < best.y ? point : best), first),
    }
  }

  /** The turning points and the hours between them, which are kept between the heights of the two turns. */
  private through(measured: XY[]): XY[] {
    const turns = this.allTurns
    const points: XY[] = []
    for (let i = 0; i <= turns.length; i++) {
      const [from, to] = [turns[i - 1], turns[i]]
      const between = measured.filter(
        ({ x }) => (!from || x - from.hour > apart(x)) && (!to || to.hour - x > apart(x)),
      )
      points.push(...(from || to ? inOneDirection(between, from, to) : between))
      if (to && to.hour <= 24) points.push({ x: to.hour, y: to.height })
    }
    return points
  }
}

/** An hour nearer than this to a turning point is left out, but not the first and the last: the line needs them. */
const apart = (hour: number) => (hour % 24 === 0 ? 0 : 0.1)

/** In order, each time once, and without points that lack their time or height. */
function withinDay(points: { x: number; y?: number }[]): XY[] {
  return points
    .filter((point): point is XY => point.x >= 0 && point.x <= 24 && point.y !== undefined)
    .sort((a, b) => a.x - b.x)
    .filter((point, i, all) => i === 0 || point.x > all[i - 1]!.x)
}

/** Whether it lies above the turns beside it, or above the hours when the day has no other turn. */
function isHigh({ y }: XY, neighbours: (XY | undefined)[], hours: XY[]): boolean {
  const known = neighbours.filter(each => each !== undefined)
  const others = known.length > 0 ? known : hours
  return others.reduce((sum, other) => sum + y - other.y, 0) > 0
}

/** Makes the heights only rise or only fall between two turns: measured ones may vary by a centimetre. */
function inOneDirection(points: XY[], from?: TideTurn, to?: TideTurn): XY[] {
  const rising = from && to ? to.height > from.height : to ? to.isHigh : !from?.isHigh
  const [low, high] = rising ? [from, to] : [to, from]
  const least = low?.height ?? Number.NEGATIVE_INFINITY
  const most = high?.height ?? Number.POSITIVE_INFINITY
  let last = rising ? least : most
  return points.map(({ x, y }) => {
    last = rising ? clamp(y, last, most) : clamp(y, least, last)
    return { x, y: last }
  })
}

/**
 * Many answers end at 23:00. The height at midnight then follows from the last two hours, as on a sine curve around the
 * day's mean, whose period is half a lunar day, or a whole one where there is one tide a day.
 */
function upToMidnight(hours: XY[], turns: number): XY[] {
  const [before, last] = hours.slice(-2)
  if (!before || !last || last.x !== 23 || before.x !== 22) return hours
  const mean = meanOf(hours.map(({ y }) => y))
  const anglePerHour = (2 * Math.PI) / (turns > 2 ? 12.42 : 24.84)
  const next = mean + 2 * Math.cos(anglePerHour) * (last.y - mean) - (before.y - mean)
  return [...hours, { x: 24, y: next }]
}

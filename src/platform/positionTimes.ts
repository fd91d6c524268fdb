import { phoneClock } from './phoneClock'

/** Milliseconds. What comes so soon after another position was kept back, as while the phone was locked. */
const atOnce = 100
/** Milliseconds, which are longer than from one position to the next. */
const patience = 5000

/** By the phone's clock, which somebody may set, and by what counts the milliseconds, but stands still in a sleep. */
interface Moment {
  clock: number
  running: number
}

const now = (): Moment => ({ clock: Date.now(), running: performance.now() })

const timeBetween = (from: Moment, to: Moment) => Math.max(to.clock - from.clock, to.running - from.running)

interface Arrival<T> {
  position: T
  /** By the clock of the satellites or that of the phone, either of which may be wrong. */
  told: number
  cameAt: Moment
}

/**
 * Hands positions on with the time at which they were measured, by the phone's clock: that of their arrival. Of several that
 * come at once only the last is new, and the others are so much older than that as they say.
 */
export function datePositions<T>(measured: (position: T, time: number) => void) {
  let arrivals: Arrival<T>[] = []
  let timer: ReturnType<typeof setTimeout>
  let hasDoubted = false
  const handOver = (come: readonly Arrival<T>[]) => {
    const newestTime = Date.now() - waitOf(come)
    const ages = agesOf(come)
    for (const [index, { position }] of come.entries()) measured(position, newestTime - ages[index]!)
  }
  const look = () => {
    const come = arrivals
    arrivals = []
    phoneClock.hear('satellites', come.at(-1)!.told + waitOf(come))
    // The first after a sleep may be the last one before it. Then another one comes soon, and takes its place.
    hasDoubted = phoneClock.mayBeOld && come.length === 1 && !hasDoubted
    if (hasDoubted) timer = setTimeout(handOver, patience, come)
    else handOver(come)
  }
  return (position: T, told: number) => {
    arrivals.push({ position, told, cameAt: now() })
    clearTimeout(timer)
    timer = setTimeout(look, atOnce)
  }
}

const waitOf = (arrivals: readonly Arrival<unknown>[]) => timeBetween(arrivals.at(-1)!.cameAt, now())

/** By how many milliseconds each is older than the newest. */
function agesOf(arrivals: readonly Arrival<unknown>[]): number[] {
  const newest = arrivals.at(-1)!
  const ages = arrivals.map(({ cameAt }) => timeBetween(cameAt, newest.cameAt))
  for (let index = arrivals.length - 2; index >= 0; index--) {
    const [{ told, cameAt }, next] = [arrivals[index]!, arrivals[index + 1]!]
    if (timeBetween(cameAt, next.cameAt) < atOnce)
      ages[index] = ages[index + 1]! + toldBetween(told, next.told)
  }
  return ages
}

/** One may bear the satellites' time, and the other the phone's. */
function toldBetween(earlier: number, later: number): number {
  const wrong = phoneClock.aheadOf('satellites') ?? 0
  const possible = [0, wrong, -wrong].map(by => later - earlier + by).filter(time => time >= 0)
  return possible.length > 0 ? Math.min(...possible) : 0
}

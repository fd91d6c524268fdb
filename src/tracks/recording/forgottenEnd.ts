import { hourMs, minuteMs } from '../../base/chinaTime'
import { optional, wholeNumber } from '../../base/readers'
import { formatDate } from '../../common/format'
import { askQuestion } from '../../common/popups/dialogs'
import { preference } from '../../store/preferences'
import { averageSpeed } from '../averageSpeed'
import { formatTrackTime } from '../trackFormat'
import { isOnWay, type TrackPoint } from '../trackPoint'
import { topSpeed } from './trackTotals'

/** Where a trip seems to have been over, though the track went on. */
export interface ForgottenEnd {
  at: number
  /** The phone was off or asleep from then on. Otherwise it rested. */
  isSilent: boolean
  /** Made since then. */
  metres: number
}

/** The last point of a track that goes on, as its user has said. */
const goesOn = preference('track_goes_on', optional(wholeNumber))

/** Milliseconds. Whoever has been away for less has just begun his trip. */
const leastTrip = 30 * minuteMs
/** A shorter rest or silence ends nothing. */
const leastBreak = 5 * minuteMs
const hours = 3 * hourMs
const night = 8 * hourMs
/** Metres a second and metres; no boat goes so fast for so long. */
const driveSpeed = 10
const leastDrive = 3000

/**
 * Finds the first break after which the user has gone on faster than ever before, or that left him farther away than the
 * whole trip had led, or that lasted a night. A phone that sleeps now and then is no reason to ask.
 */
export function findForgottenEnd(points: readonly TrackPoint[]): ForgottenEnd | undefined {
  // Whoever went on by himself after a pause had not forgotten the track.
  const wentOnAt = points.findLast(({ isKeyPoint }) => isKeyPoint)?.sampledAt ?? 0
  const after = Math.max(wentOnAt, goesOn.get() ?? 0)
  const total = points.findLast(isOnWay)?.cumulativeDistanceMeters ?? 0
  let [way, fastest] = [0, 0]
  for (const part of partsOf(points)) {
    const isDrive =
      part.metres >= leastDrive && averageSpeed(part.metres, part.duration) > Math.max(driveSpeed, fastest)
    const isFar = part.silence >= hours && part.metres > way
    const { at, isSilent, pause } = part
    const isTrip = at - points[0]!.sampledAt >= leastTrip
    if (isTrip && at > after && (isDrive || isFar || pause >= night))
      return { at, isSilent, metres: total - way }
    way += part.metres
    fastest = Math.max(fastest, part.fastest)
  }
  return undefined
}

/** What lies between two breaks, or the way over a silence. */
interface Part {
  /** When the break before it began. */
  at: number
  isSilent: boolean
  /** Milliseconds of that break, and of a silence that the way leads over. */
  pause: number
  silence: number
  metres: number
  duration: number
  fastest: number
}

function partsOf(points: readonly TrackPoint[]): Part[] {
  const parts: Part[] = []
  const begin = (at: number, isSilent: boolean, pause = 0, silence = 0) =>
    parts.push({ at, isSilent, pause, silence, metres: 0, duration: silence, fastest: 0 })
  const last = points.at(-1)
  for (const [index, point] of points.entries()) {
    // At rest there are no steps, but the last point tells how long that has been.
    if (!isOnWay(point) && point !== last) continue
    const { durationFromPrevMs: pause, sampledAt, isKeyPoint } = point
    const heardAt = points[index - 1]?.sampledAt ?? sampledAt
    const silence = isKeyPoint || sampledAt - heardAt < leastBreak ? 0 : sampledAt - heardAt
    if (isKeyPoint || pause >= leastBreak) {
      const wasNight = silence === 0 && pause >= night
      begin(wasNight ? sampledAt - pause : heardAt, silence > 0, pause, silence)
    }
    const part = parts.at(-1)!
    if (isOnWay(point)) part.metres += point.distanceFromPrevMeters
    if (pause < leastBreak) part.duration += pause
    part.fastest = Math.max(part.fastest, isKeyPoint ? 0 : topSpeed(point))
    if (silence > 0) begin(heardAt, true)
  }
  return parts
}

/** Asks whether the trip was over then. Whoever says no isn't asked again, unless he forgets the track once more. */
export async function wasOver(
  { at, isSilent, metres }: ForgottenEnd,
  points: readonly TrackPoint[],
  otherwise: string,
): Promise<boolean> {
  const latest = points.at(-1)!.sampledAt
  const isToday = new Date(at).toDateString() === new Date(latest).toDateString()
  const time = isToday ? formatDate(new Date(at), 'HH:mm') : formatTrackTime(at)
  const since = metres < 1000 ? '几乎没有移动' : `移动了${Math.round(metres / 1000)}公里`
  const isOver = await askQuestion({
    title: '行程已经结束？',
    content: `轨迹在${time}${isSilent ? '中断' : '停下'}，之后${since}。要在${time}结束吗？`,
    confirm: '在那时结束',
    cancel: otherwise,
  })
  if (!isOver) await goesOn.set(latest)
  return isOver
}

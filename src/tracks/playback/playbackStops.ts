import type { Wgs84 } from '../../base/coordinates'
import { clamp } from '../../base/numbers'
import { haversineMeters } from '../../common/distance'
import type { PlaybackPoint } from './playbackPoint'

/** Where the user stayed for a while. */
export interface PlaybackStop {
  position: Wgs84
  durationMs: number
  /** The last replayed point before the user went on. */
  pointIndex: number
}

const leastStay = 300_000
/** So long without any measurement tells nothing of where the phone was. */
const longestSilence = 1_800_000
/** More would hide the line. */
const mostStops = 4

/** The longest stays, in their order. `measured` holds the points at rest, too, which are not replayed. */
export function detectPlaybackStops(
  measured: readonly PlaybackPoint[],
  replayed: readonly PlaybackPoint[],
): PlaybackStop[] {
  const stays: PlaybackStop[] = []
  let anchor = measured[0]
  let durationMs = 0
  const end = (last: PlaybackPoint) => {
    if (durationMs >= leastStay) {
      const pointIndex = Math.max(
        0,
        replayed.findLastIndex(({ sampledAt }) => sampledAt <= last.sampledAt),
      )
      stays.push({ position: last.position, durationMs, pointIndex })
    }
    durationMs = 0
  }
  for (const [index, point] of measured.entries()) {
    const before = measured[index - 1]
    if (!anchor || !before) continue
    if (rests(anchor, before, point)) {
      durationMs += point.sampledAt - before.sampledAt
      // Positions wander, and further in an hour than in a minute.
      if (point.sampledAt - anchor.sampledAt >= leastStay) anchor = point
    } else {
      end(before)
      anchor = point
    }
  }
  const last = measured.at(-1)
  if (last) end(last)
  const longest = stays.toSorted((a, b) => b.durationMs - a.durationMs).slice(0, mostStops)
  return stays.filter(stay => longest.includes(stay))
}

function rests(anchor: PlaybackPoint, before: PlaybackPoint, point: PlaybackPoint): boolean {
  const gap = point.sampledAt - before.sampledAt
  if (gap <= 0 || gap > longestSilence) return false
  return haversineMeters(anchor.position, point.position) <= 25 && playbackSegmentSpeed(before, point) <= 1.2
}

const fastest = 80

/** Metres a second between two points, from the way between them and from what the phone measured. */
export function playbackSegmentSpeed(from: PlaybackPoint, to: PlaybackPoint): number {
  const seconds = (to.sampledAt - from.sampledAt) / 1000
  const walked = seconds > 0 ? Math.min(fastest, haversineMeters(from.position, to.position) / seconds) : 0
  const speeds = [from.speedMps ?? 0, to.speedMps ?? 0] as const
  const measured = Math.min(...speeds) > 0.1 ? clamp((speeds[0] + speeds[1]) / 2, 0, fastest) : 0
  if (walked <= 0) return measured
  const disagree = measured > walked * 1.65 + 1.2 || walked > measured * 2.2 + 1.2
  return measured <= 0 || disagree ? walked : walked * 0.65 + measured * 0.35
}

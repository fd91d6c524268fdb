import { clamp } from '../../base/numbers'
import { endOf, type TrackSession } from '../../objects/tracks/trackSession'
import type { PlaybackPoint } from './playbackPoint'

/**
 * Milliseconds that had been recorded when the user was at each of the replayed points. What the recorded time lacks
 * are the pauses. Each ends at a key point; where none is marked, the longest silences count as pauses.
 */
export function recordedTimes(
  session: TrackSession,
  measured: readonly PlaybackPoint[],
  replayed: readonly PlaybackPoint[],
): number[] {
  const { startAt, activeDurationMs } = session
  const times = [startAt, ...measured.map(({ sampledAt }) => sampledAt), endOf(session)]
  let paused = activeDurationMs > 0 ? endOf(session) - startAt - activeDurationMs : 0
  const pauses = times
    .slice(1)
    .map((until, index) => ({
      until,
      length: until - times[index]!,
      marked: Number(measured[index]?.isKeyPoint ?? false),
    }))
    .sort((a, b) => b.marked - a.marked || b.length - a.length)
    .map(({ until, length }) => {
      const pause = clamp(paused, 0, Math.max(0, length))
      paused -= pause
      return { until, length: pause }
    })
    .filter(({ length }) => length > 0)
  return replayed.map(({ sampledAt }) =>
    pauses.reduce(
      (time, { until, length }) => (until <= sampledAt ? time - length : time),
      sampledAt - startAt,
    ),
  )
}
